/** A new agent: an audience ("acquisition") or an outreach assistant ("linkedin_outreach"). */
export const newAgent = (id: number, user_id: string, time: string) => ({
  id,
  user_id,
  agent_type: 'acquisition' as 'acquisition' | 'linkedin_outreach',
  name: '',
  /** An emoji or the name of a built-in avatar. */
  avatar_url: null as string | null,
  description: '',
  /** All settings, by section. */
  prompt_slots: {} as Record<string, unknown>,
  /** The only switch of an agent; equivalent values elsewhere are derived from it. */
  schedule_enabled: false,
  schedule_cron: '0 9 * * *',
  schedule_chat_id: null as number | null,
  created_at: time,
  updated_at: time,
});
export type AgentRecord = ReturnType<typeof newAgent>;
