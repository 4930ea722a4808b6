import type { ApiResult } from '@/core/http';
import { isOutcomeUnknown, resolveOutcome } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import type { AgentCreateRequest, AgentRecord, AgentType } from '../model/record';
import { copyAgent, createAgent, listAgents } from './agents';

/** A request to create an agent whose outcome is unknown. */
export interface OpenCreation {
  name: string;
  /** The agents that existed before it. */
  before: readonly number[];
}
/** Remembers the creation between two attempts of one form. */
export interface CreationMemory {
  read(): OpenCreation | undefined;
  keep(creation: OpenCreation): unknown;
  drop(): unknown;
}

export function creationMemory(): CreationMemory {
  let open: OpenCreation | undefined;
  return { read: () => open, keep: (creation) => (open = creation), drop: () => (open = undefined) };
}

const findCreated = <Slots>(agents: readonly AgentRecord<Slots>[], { name, before }: OpenCreation) =>
  agents.find((agent) => agent.name.trim() === name && !before.includes(agent.id));

const listOwn =
  <Slots>(agent_type: AgentType, userId: string) =>
  () =>
    listAgents<Slots>({ agent_type, specific_user_id: userId });

/**
 * Creates an agent, also when the answer gets lost: it is then looked for in the list, at once and before the next attempt.
 * `isNew` is false for one that an earlier attempt has created, with the values of that attempt.
 */
export async function createOnce<Slots>(
  request: AgentCreateRequest<Slots>,
  userId: string,
  memory: CreationMemory,
): Promise<ApiResult<{ agent: AgentRecord<Slots>; isNew: boolean }>> {
  const read = listOwn<Slots>(request.agent_type, userId);
  const now = await readBefore(read);
  if (now.error !== undefined) return now;
  const earlier = memory.read();
  const found = earlier && findCreated(now.data.items, earlier);
  if (found) {
    memory.drop();
    return { data: { agent: found, isNew: false }, status: 200 };
  }
  const creation = { name: request.name.trim(), before: now.data.items.map(({ id }) => id) };
  memory.keep(creation);
  const answer = await resolveOutcome(await createAgent(request), read, ({ items }) =>
    findCreated(items, creation),
  );
  if (!isOutcomeUnknown(answer)) memory.drop();
  return answer.error === undefined ? { ...answer, data: { agent: answer.data, isNew: true } } : answer;
}

/** Copies an agent; where the answer gets lost, the copy is looked for in the list. */
export async function copyOnce<Slots>(
  id: number,
  agentType: AgentType,
  userId: string,
): Promise<ApiResult<AgentRecord<Slots>>> {
  const read = listOwn<Slots>(agentType, userId);
  const now = await readBefore(read);
  if (now.error !== undefined) return now;
  const known = new Map(now.data.items.map((agent) => [agent.id, agent]));
  const name = known.get(id)?.name ?? '';
  return resolveOutcome(await copyAgent<Slots>(id), read, ({ items }) =>
    items.find((agent) => !known.has(agent.id) && agent.name.startsWith(name)),
  );
}
