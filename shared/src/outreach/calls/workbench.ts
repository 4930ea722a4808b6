import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult, type Query, type QueryValue } from '@/core/http';
import { toSearchQuery } from '@/platform/search-query';
import type { OutreachDailyDigest, OutreachTodayPlanData } from '../model/daily-digest';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachWorkbenchPage } from '../model/workbench';
import { readDigest, readTodayPlan } from './read-digest';
import { withAgentId, readMembers, readWorkbenchAgents, readWorkbenchCounts } from './read-member';

const orAll = (ids: readonly number[] | undefined): QueryValue => (ids?.length ? ids : ['all']);
const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length);

export interface WorkbenchQuery {
  /** Empty: all assistants. */
  agentIds?: readonly number[];
  page?: number;
  pageSize?: number;
  /** Returns this many companies per assistant instead of a page. */
  perAgentLimit?: number;
  /** A company name. */
  search?: string;
}
/** `filter` is the result of `buildOutreachPoolFilterQuery`. */
export function workbenchParams(
  { agentIds, page = 1, pageSize = 20, perAgentLimit, search }: WorkbenchQuery,
  filter: Query = {},
): Query {
  const optional = { ...filter, search: toSearchQuery(search), per_agent_limit: perAgentLimit };
  return {
    agent_ids: orAll(agentIds),
    page,
    page_size: pageSize,
    ...Object.fromEntries(Object.entries(optional).filter(([, value]) => !isEmpty(value))),
  };
}

/** If only one assistant is requested, companies may lack its id, which batch actions need. */
function addRequestedAgent(
  members: OutreachPoolMember[],
  agentIds: readonly number[] = [],
): OutreachPoolMember[] {
  const [requestedId] = agentIds;
  if (requestedId === undefined || agentIds.length > 1) return members;
  return members.map((member) => withAgentId(member, member.agent_id ?? requestedId));
}

export const getOutreachWorkbench = async (
  query: WorkbenchQuery = {},
  filter: Query = {},
  signal?: AbortSignal,
): Promise<ApiResult<OutreachWorkbenchPage>> =>
  readData<OutreachWorkbenchPage>(
    await apiCall('/outreach/workbench', signal ? { signal } : {}, workbenchParams(query, filter)),
    '加载触达工作台失败',
    (page) => {
      const agents = readWorkbenchAgents(page.agents ?? []);
      const items = readMembers(page.items ?? []);
      const counts = readWorkbenchCounts(page);
      if (!agents || !items || !counts) return undefined;
      return { ...counts, agents, items: addRequestedAgent(items, query.agentIds) };
    },
  );

export const getOutreachWorkbenchTodayPlan = async (
  agentIds: readonly number[] = [],
): Promise<ApiResult<OutreachTodayPlanData>> =>
  readData<OutreachTodayPlanData>(
    await apiCall('/outreach/workbench/today-plan', {}, { agent_ids: orAll(agentIds) }),
    '加载今日计划失败',
    readTodayPlan,
  );

const digestPath = (agentId: number) => `/agents/${agentId}/outreach-digest`;
export const getOutreachDigest = async (
  agentId: number,
  { history = false } = {},
): Promise<ApiResult<OutreachDailyDigest>> =>
  readData<OutreachDailyDigest>(
    await apiCall(digestPath(agentId), {}, history ? { history: 1 } : {}),
    '加载今日计划失败',
    (digest) => (typeof digest.agent_id === 'number' ? readDigest(digest) : undefined),
  );
export const markOutreachTodayPlanRead = (
  agentId: number,
  section: { section_key: string; content_hash: string },
): Promise<ApiResult> => sendChange('POST', `${digestPath(agentId)}/today-plan/read`, section, 'bestEffort');

export const getOutreachListOverviewMetrics = async (): Promise<ApiResult<{ running_assistants: number }>> =>
  readData(await apiCall('/agents/outreach/overview-metrics'));
