import { apiCall, readAllPages, readList, sendChange, wholeList, type ApiResult } from '@/core/http';
import type { Query } from '@/core/http';
import { listOf, number, recordWithoutNulls, text } from '@/core/http/read-record';
import { readData } from '@/agents/calls/read-data';
import type { PoolAddRow } from '../model/enrolment';
import type { OutreachPoolMember } from '../model/member';
import { readMembers } from './read-member';

const pathOf = (agentId: number) => `/agents/${agentId}/outreach-pool`;

interface OutreachPoolPage {
  items: OutreachPoolMember[];
  /** Number of matches on all pages. */
  total: number;
}

/** One page of an assistant's pool. */
export const getOutreachPool = async (
  agentId: number,
  query: Query = {},
): Promise<ApiResult<OutreachPoolPage>> =>
  readList(
    await apiCall<{ data?: Record<keyof OutreachPoolPage, unknown> | null }>(
      pathOf(agentId),
      {},
      { page: 1, page_size: 20, ...query },
    ),
    ({ data }) => ({ items: readMembers(data?.items), total: Number(data?.total) || 0 }),
  );

const readAddRows = listOf(
  recordWithoutNulls<PoolAddRow>(
    { company_basic_id: number, action: text, detail: text },
    { required: ['company_basic_id'] },
  ),
);

/**
 * Adds companies to a pool. Those that are in it already stay unchanged. Companies in another assistant's pool stay there unless
 * `move_policy` is "move". After a lost response the caller repeats the request itself, because the new response reports the
 * companies that the first request has added as existing members.
 */
export const addOutreachPoolMembers = (
  agentId: number,
  company_basic_ids: readonly number[],
  move_policy: 'reject' | 'move' = 'reject',
  signal: AbortSignal | null = null,
): Promise<ApiResult<PoolAddRow[]>> =>
  sendChange('POST', `${pathOf(agentId)}/members`, { company_basic_ids, move_policy }, 'followed', {
    signal,
    parse: (response) => readData<PoolAddRow[]>(response, '加入触达池失败', readAddRows),
  });

export const removeOutreachPoolMembers = (
  agentId: number,
  company_basic_ids: readonly number[],
): Promise<ApiResult> =>
  sendChange('DELETE', `${pathOf(agentId)}/members`, { company_basic_ids }, 'repeatable');

export const setOutreachPoolProspectStatus = (
  agentId: number,
  company_basic_ids: readonly number[],
  status: string,
): Promise<ApiResult> =>
  sendChange('POST', `${pathOf(agentId)}/status`, { company_basic_ids, status }, 'repeatable');

const POOL_PAGE_SIZE = 200;
const MAX_POOL_PAGES = 50;

/** All companies of a pool that match the query, up to 10 000, or a failure. */
export async function getWholeOutreachPool(
  agentId: number,
  query: Query = {},
): Promise<ApiResult<(OutreachPoolMember & { id: number })[]>> {
  const response = await readAllPages(
    (page) => getOutreachPool(agentId, { ...query, page, page_size: POOL_PAGE_SIZE }),
    ({ items, total }) => ({
      items: items.map((member) => ({ ...member, id: member.company_basic_id })),
      total: Math.min(total, MAX_POOL_PAGES * POOL_PAGE_SIZE),
      size: POOL_PAGE_SIZE,
    }),
  );
  return wholeList(response);
}

export async function loadAllPoolCompanyIds(agentId: number): Promise<ApiResult<number[]>> {
  const list = await getWholeOutreachPool(agentId);
  if (list.error !== undefined) return list;
  return { data: list.data.map(({ id }) => id).filter((id) => id > 0), status: list.status };
}
