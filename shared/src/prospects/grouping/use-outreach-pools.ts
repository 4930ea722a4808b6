import { useEffect, useMemo } from 'react';
import { listAgents } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import { useAuthContext } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { belongsToAnother } from '@/core/ownership';
import { loadedData, useReading, withData, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { refreshOnGroupChange } from '../rules/group-counts';
import type { OutreachPoolEntry } from './props';

async function listPools(): Promise<ApiResult<OutreachPoolEntry[]>> {
  const response = await listAgents({ agent_type: OUTREACH_AGENT });
  if (response.error !== undefined) return response;
  const pools = response.data.items.map(({ id, name, user_id, outreach_pool }) => ({
    id,
    name,
    user_id: user_id ?? null,
    memberCount: outreach_pool?.total,
  }));
  return { data: pools, status: response.status };
}

/**
 * The pools of the owner's assistants, which only work on his companies. The service also sends administrators those of
 * other users. Shared by all screens and refreshed when companies join or leave.
 *
 * @param owner the owner of the companies; by default the user
 */
export function useOutreachPools(owner?: string | null): Reading<OutreachPoolEntry[]> {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const pools = useReading(['outreach-pools'], listPools);
  const { retry } = pools;
  const all = loadedData(pools);
  useEffect(() => refreshOnGroupChange(retry), [retry]);
  const ownerId = owner || userId;
  const own = useMemo(() => all?.filter((pool) => !belongsToAnother(pool, ownerId)), [all, ownerId]);
  return withData(pools, own);
}

/** For dialogs: also shows a notice if loading fails. */
export function useOutreachPoolsWithNotice(owner?: string | null): Reading<OutreachPoolEntry[]> {
  const pools = useOutreachPools(owner);
  const { failure } = pools;
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback: '加载触达池失败' });
  }, [failure]);
  return pools;
}
