import { useEffect } from 'react';
import { listAgents } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { ApiResult } from '@/core/http';
import { useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { subscribeProspectGroupCountsChanged } from '../rules/group-counts';
import type { OutreachPoolEntry } from './props';

async function listPools(): Promise<ApiResult<OutreachPoolEntry[]>> {
  const answer = await listAgents({ agent_type: OUTREACH_AGENT });
  if (answer.error !== undefined) return answer;
  const pools = answer.data.items.map(({ id, name, outreach_pool }) => ({
    id,
    name,
    ...(outreach_pool?.total !== undefined && { memberCount: outreach_pool.total }),
  }));
  return { data: pools, status: answer.status };
}

/** The assistants' pools, the same for all screens that show them, and read again whenever companies join or leave. */
export function useOutreachPools(): Reading<OutreachPoolEntry[]> {
  const pools = useReading(['outreach-pools'], listPools);
  const { retry } = pools;
  useEffect(() => subscribeProspectGroupCountsChanged(() => void retry()), [retry]);
  return pools;
}

/** For dialogs in which companies join one: a failure is also told in a notice. */
export function useOutreachPoolsOfDialog(): Reading<OutreachPoolEntry[]> {
  const pools = useOutreachPools();
  const { failure } = pools;
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback: '加载触达池失败' });
  }, [failure]);
  return pools;
}
