import { apiCall, jsonRequest, readBody, readList, type ApiResult } from '@/core/http';
import { missingAsDeleted, resolveOutcome } from '@/core/http/lost-response';
import { changesOf } from '@/platform/changes-of';
import { deepPatch } from '@/platform/deep-patch';
import { isSame } from '@/platform/rebase';
import type { AgentCreateRequest, AgentRecord, AgentType, AgentUpdateRequest } from '../model/record';
import type { AgentSchedule, AgentScheduleUpdate } from '../model/schedule';
import { readAgentRecord, readAgentRecords } from './read-agent';
import { readData, withReason } from './read-data';

/** The number of customers that one assistant may follow at a time with the user's membership. */
export interface PoolTier {
  limit: number;
  label: string;
}

const readAgent = <Slots>(response: ApiResult): ApiResult<AgentRecord<Slots>> =>
  readData<AgentRecord<Slots>>(
    response,
    '加载失败',
    (agent) => (readAgentRecord(agent) as AgentRecord<Slots> | null) ?? undefined,
  );

function readPoolTier(value: unknown): PoolTier | null {
  const { limit, label } = (value ?? {}) as { limit?: unknown; label?: unknown };
  const parsedLimit = limit === undefined || limit === null ? Number.NaN : Number(limit);
  if (!Number.isFinite(parsedLimit) || parsedLimit < 0) return null;
  return { limit: Math.round(parsedLimit), label: typeof label === 'string' ? label : '' };
}

/** The user's agents of one type; for administrators those of the whole organisation. */
export const listAgents = async <Slots = Record<string, unknown>>(
  query: { agent_type?: AgentType; specific_user_id?: string; scope?: string } = {},
): Promise<ApiResult<{ items: AgentRecord<Slots>[]; poolTier: PoolTier | null }>> =>
  readList(
    await apiCall<{ data?: unknown; pool_tier?: unknown }>('/agents', {}, query),
    ({ data, pool_tier }) => ({
      items: readAgentRecords(data) as AgentRecord<Slots>[] | null,
      poolTier: readPoolTier(pool_tier),
    }),
  );

export const getAgent = async <Slots = Record<string, unknown>>(
  id: number,
): Promise<ApiResult<AgentRecord<Slots>>> => readAgent(await apiCall(`/agents/${id}`));

export const createAgent = async <Slots>(
  request: AgentCreateRequest<Slots>,
): Promise<ApiResult<AgentRecord<Slots>>> =>
  readAgent(await apiCall('/agents', jsonRequest('POST', request)));

/** Whether a stored record contains a change, so that a request whose response was lost has succeeded. */
const includesChange = (stored: object, change: object): boolean =>
  isSame(deepPatch<object>(stored, change), stored);

export const updateAgent = async <Slots>(
  id: number,
  request: AgentUpdateRequest<Slots>,
): Promise<ApiResult<AgentRecord<Slots>>> =>
  resolveOutcome(
    readAgent<Slots>(await apiCall(`/agents/${id}`, jsonRequest('PUT', request))),
    () => getAgent<Slots>(id),
    (stored) => (includesChange(stored, request) ? stored : undefined),
  );

export const deleteAgent = async (id: number): Promise<ApiResult> =>
  missingAsDeleted(withReason(await apiCall(`/agents/${id}`, jsonRequest('DELETE', {}))));

export const copyAgent = async <Slots = Record<string, unknown>>(
  id: number,
): Promise<ApiResult<AgentRecord<Slots>>> =>
  readAgent(await apiCall(`/agents/${id}/copy`, jsonRequest('POST', {})));

/** Creates the user's example agent if there is none. */
const ensureDemo = (path: string) => async (): Promise<ApiResult<{ created: boolean }>> =>
  readBody(await apiCall<{ created?: boolean }>(path, { method: 'POST' }), (body) => ({
    created: body.created === true,
  }));
export const ensureDemoAcquisitionAgent = ensureDemo('/agents/acquisition-demo');
export const ensureDemoOutreachAgent = ensureDemo('/agents/outreach-demo');

const readSchedule = (response: ApiResult): ApiResult<AgentSchedule> =>
  readData<AgentSchedule>(response, '加载失败', (schedule) =>
    typeof schedule.schedule_cron === 'string' ? schedule : undefined,
  );

/** An agent that never had a schedule has no cron text; the form then uses the default. */
export const getAgentSchedule = async (id: number): Promise<ApiResult<AgentSchedule>> =>
  readData<AgentSchedule>(await apiCall(`/agents/${id}/schedule`), '加载失败', (schedule) => ({
    ...schedule,
    schedule_cron: schedule.schedule_cron ?? '',
  }));
/** After a lost response the schedule is read again: it may be on, and cost points, while the screen shows it as off. */
const changeSchedule = async (
  method: 'PUT' | 'PATCH',
  id: number,
  change: Partial<AgentScheduleUpdate>,
): Promise<ApiResult<AgentSchedule>> =>
  resolveOutcome(
    readSchedule(await apiCall(`/agents/${id}/schedule`, jsonRequest(method, change))),
    () => getAgentSchedule(id),
    (stored) => (includesChange(stored, change) ? stored : undefined),
  );
export const updateAgentSchedule = (id: number, schedule: AgentScheduleUpdate) =>
  changeSchedule('PUT', id, schedule);
export const patchAgentSchedule = (id: number, change: Partial<AgentScheduleUpdate>) =>
  changeSchedule('PATCH', id, change);
/** Saves only what differs from the stored schedule: another device may be turning off runs, which cost points. */
export const saveScheduleChanges = async (
  id: number,
  schedule: AgentScheduleUpdate,
  stored: AgentSchedule,
): Promise<ApiResult<AgentSchedule>> => {
  const changes = changesOf(schedule, stored, 1) as Partial<AgentScheduleUpdate>;
  return Object.keys(changes).length ? patchAgentSchedule(id, changes) : { data: stored, status: 200 };
};
