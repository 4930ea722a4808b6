import { apiCall } from '@/core/http';

export interface OutreachAgent {
  id: number;
  name: string;
  avatar_url: string | null;
  agent_type?: string;
  user_id?: string;
  description?: string;
  prompt_slots?: Record<string, unknown>;
  schedule_enabled?: boolean;
  has_pending_approval?: boolean;
}
export interface PoolTier {
  limit: number;
  label: string;
}

export const OUTREACH_AGENT = 'linkedin_outreach';

export const listOutreachAgents = () =>
  apiCall<{ data?: OutreachAgent[]; pool_tier?: PoolTier | null }>(
    '/agents',
    {},
    { agent_type: OUTREACH_AGENT },
  );
