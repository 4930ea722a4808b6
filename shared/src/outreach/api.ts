import { apiCall, readList, type ApiResult } from '@/core/http';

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

/** Every outreach assistant of the organisation. */
export const listOutreachAgents = async (): Promise<
  ApiResult<{ items: OutreachAgent[]; pool_tier?: PoolTier | null }>
> =>
  readList(
    await apiCall<{ data?: OutreachAgent[]; pool_tier?: PoolTier | null }>(
      '/agents',
      {},
      { agent_type: OUTREACH_AGENT },
    ),
    ({ data, pool_tier }) => ({ items: data, pool_tier }),
  );
