import { apiCall, readBody, readList, sendChange, type ApiResult } from '@/core/http';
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
    (agent) => readAgentRecord(agent) as AgentRecord<Slots> | null,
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

/** `createOnce` finds out whether it was created. */
export const createAgent = <Slots>(
  request: AgentCreateRequest<Slots>,
): Promise<ApiResult<AgentRecord<Slots>>> =>
  sendChange('POST', '/agents', request, 'followed', { parse: readAgent<Slots> });

/** Whether a stored record contains a change, so that a request whose response was lost has succeeded. */
const includesChange = (stored: object, change: object): boolean =>
  isSame(deepPatch<object>(stored, change), stored);

/** Not sent again after a 504: the late first request would replace what the user saves meanwhile. */
export const updateAgent = <Slots>(
  id: number,
  request: AgentUpdateRequest<Slots>,
): Promise<ApiResult<AgentRecord<Slots>>> =>
  sendChange(
    'PUT',
    `/agents/${id}`,
    request,
    {
      isCostly: false,
      read: () => getAgent<Slots>(id),
      find: (stored) => (includesChange(stored, request) ? stored : undefined),
    },
    { parse: readAgent<Slots> },
  );

export const deleteAgent = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', `/agents/${id}`, {}, 'repeatable', { parse: withReason });

/** Copies an agent. If the response was lost, the copy is the new agent whose name starts with the original's. */
export function copyAgent<Slots>(
  id: number,
  agent_type: AgentType,
  specific_user_id: string,
): Promise<ApiResult<AgentRecord<Slots>>> {
  /** Several, if the original is renamed before the service copies it. */
  const originalNames = new Set<string>();
  const read = async () => {
    const agents = await listAgents<Slots>({ agent_type, specific_user_id });
    const original = agents.error === undefined && agents.data.items.find((agent) => agent.id === id);
    if (original) originalNames.add(original.name);
    return agents;
  };
  return sendChange(
    'POST',
    `/agents/${id}/copy`,
    {},
    {
      isCostly: false,
      read,
      idsOf: ({ items }) => items.map((agent) => agent.id),
      find: ({ items }, isNew) =>
        items.find(
          (agent) => isNew(agent.id) && [...originalNames].some((name) => agent.name.startsWith(name)),
        ),
    },
    { parse: readAgent<Slots> },
  );
}

/** Creates the user's example agent if there is none. */
const ensureDemo = async (path: string): Promise<ApiResult<{ created: boolean }>> =>
  readBody(await sendChange<{ created?: boolean }>('POST', path, null, 'repeatable'), (body) => ({
    created: body.created === true,
  }));
export const ensureDemoAcquisitionAgent = () => ensureDemo('/agents/acquisition-demo');
export const ensureDemoOutreachAgent = () => ensureDemo('/agents/outreach-demo');

/** An agent that never had a schedule has no cron text; the form then uses the default. */
export const getAgentSchedule = async (id: number): Promise<ApiResult<AgentSchedule>> =>
  readData<AgentSchedule>(await apiCall(`/agents/${id}/schedule`), '加载失败', (schedule) => ({
    ...schedule,
    schedule_cron: schedule.schedule_cron ?? '',
  }));

/** Reads the response to a change, after which there is always a cron text. */
const readChangedSchedule = (response: ApiResult): ApiResult<AgentSchedule> =>
  readData<AgentSchedule>(response, '加载失败', (schedule) =>
    typeof schedule.schedule_cron === 'string' ? schedule : undefined,
  );
/** After a lost response the schedule is read again: it may be on, and cost points, while the screen shows it as off. */
const changeSchedule = (
  method: 'PUT' | 'PATCH',
  id: number,
  change: Partial<AgentScheduleUpdate>,
): Promise<ApiResult<AgentSchedule>> =>
  sendChange(
    method,
    `/agents/${id}/schedule`,
    change,
    {
      isCostly: false,
      read: () => getAgentSchedule(id),
      find: (stored) => (includesChange(stored, change) ? stored : undefined),
    },
    { parse: readChangedSchedule },
  );
export const updateAgentSchedule = (id: number, schedule: AgentScheduleUpdate) =>
  changeSchedule('PUT', id, schedule);
export const patchAgentSchedule = (id: number, change: Partial<AgentScheduleUpdate>) =>
  changeSchedule('PATCH', id, change);

/** `notification` is saved as a whole. */
const CHANGES_DEPTH = 1;
/**
 * Saves only what differs from the stored schedule: another device may be turning off runs, which cost points. Without `stored`,
 * saves all.
 */
export const saveSchedule = async (
  id: number,
  schedule: AgentScheduleUpdate,
  stored: AgentSchedule | null,
): Promise<ApiResult<AgentSchedule>> => {
  if (!stored) return updateAgentSchedule(id, schedule);
  const changes = changesOf(schedule, stored, CHANGES_DEPTH) as Partial<AgentScheduleUpdate>;
  return Object.keys(changes).length ? patchAgentSchedule(id, changes) : { data: stored, status: 200 };
};
