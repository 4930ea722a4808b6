/** An audience ("acquisition") or an outreach assistant ("linkedin_outreach"). */
export interface AgentRecord {
  id: number;
  user_id: string;
  agent_type: 'acquisition' | 'linkedin_outreach';
  name: string;
  /** An emoji or the name of a built-in avatar. */
  avatar_url: string | null;
  description: string;
  /** All settings, by section. */
  prompt_slots: Record<string, unknown>;
  /** The only switch of an agent; equivalent values elsewhere are derived from it. */
  schedule_enabled: boolean;
  schedule_cron: string;
  schedule_chat_id: number | null;
  created_at: string;
  updated_at: string;
}
