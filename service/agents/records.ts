/** Acquisition agents and outreach assistants share one record. */
export interface AgentRecord {
  id: number;
  user_id: string;
  agent_type: 'acquisition' | 'linkedin_outreach';
  name: string;
  /** An emoji or the name of a built-in character. */
  avatar_url: string | null;
  description: string;
  prompt_slots: Record<string, unknown>;
  /** The one switch of an agent; what is told of it elsewhere follows. */
  schedule_enabled: boolean;
  schedule_cron: string;
  schedule_chat_id: number | null;
  created_at: string;
  updated_at: string;
}
