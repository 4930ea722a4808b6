import type { ApiResult } from '@/core/http';
import { awaitResult, isOutcomeUnknown, LATE_MS, resolveOutcome } from '@/core/http/lost-response';
import { readBeforeAction } from '@/core/http/read-before-action';
import { remainingWaitMs } from '@/core/http/unanswered-requests';
import type { AgentCreateRequest, AgentRecord, AgentType } from '../model/record';
import { createAgent, listAgents } from './agents';

/** A request to create an agent, until its outcome is known. */
export interface PendingCreation {
  name: string;
  /** The ids of the agents that existed before it. */
  before: readonly number[];
  /** The time until which the agent can still appear in the list; 0 if the client has waited for it already. */
  until: number;
}
/** Stores a form's pending creation until its next attempt. */
export interface CreationMemory {
  read(): PendingCreation | undefined;
  save(creation: PendingCreation): unknown;
  clear(): unknown;
}

export function creationMemory(): CreationMemory {
  let pending: PendingCreation | undefined;
  return {
    read: () => pending,
    save: (creation) => (pending = creation),
    clear: () => (pending = undefined),
  };
}

const findCreated = <Slots>(
  agents: readonly AgentRecord<Slots>[],
  { name, before }: Pick<PendingCreation, 'name' | 'before'>,
) => agents.find((agent) => agent.name.trim() === name && !before.includes(agent.id));

const listOwn =
  <Slots>(agent_type: AgentType, userId: string) =>
  () =>
    listAgents<Slots>({ agent_type, specific_user_id: userId });

/**
 * Creates an agent only once. After a lost response it looks for the agent in the list, immediately and before the next
 * attempt. `isNew` is false for an agent created by an earlier attempt, which has that attempt's values.
 *
 * `sendChange` cannot do this: it recognizes an earlier attempt only if the form is still the same.
 */
export async function createOnce<Slots>(
  request: AgentCreateRequest<Slots>,
  userId: string,
  memory: CreationMemory,
): Promise<ApiResult<{ agent: AgentRecord<Slots>; isNew: boolean }>> {
  const read = listOwn<Slots>(request.agent_type, userId);
  const earlier = memory.read();
  // The client was closed before the response arrived: wait until the agent is in the list or can no longer appear.
  if (earlier?.until)
    await awaitResult(read, ({ items }) => findCreated(items, earlier), remainingWaitMs(earlier));
  const current = await readBeforeAction(read);
  if (current.error !== undefined) return current;
  const existingAgent = earlier && findCreated(current.data.items, earlier);
  if (existingAgent) {
    memory.clear();
    return { data: { agent: existingAgent, isNew: false }, status: 200 };
  }
  const creation = { name: request.name.trim(), before: current.data.items.map(({ id }) => id) };
  memory.save({ ...creation, until: Date.now() + LATE_MS });
  const response = await resolveOutcome(await createAgent(request), read, ({ items }) =>
    findCreated(items, creation),
  );
  // `resolveOutcome` has waited already.
  if (isOutcomeUnknown(response)) memory.save({ ...creation, until: 0 });
  else memory.clear();
  return response.error === undefined
    ? { ...response, data: { agent: response.data, isNew: true } }
    : response;
}
