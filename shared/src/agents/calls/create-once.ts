import type { ApiResult } from '@/core/http';
import { isOutcomeUnknown, resolveOutcome } from '@/core/http/lost-response';
import { readBeforeAction } from '@/core/http/read-before-action';
import {
  awaitEarlier,
  KEPT_MS,
  unansweredRequests,
  type UnansweredRequest,
} from '@/core/http/unanswered-requests';
import type { AgentCreateRequest, AgentRecord } from '../model/record';
import { createAgent, listAgents } from './agents';

/** The scope of a form's creation without a response, whose item is the agent's name. */
const scopeOf = (form: string) => `new agent ${form}`;

/** Finds the agent that a request has created. The form may have another name since. */
const findCreated =
  ({ items: [name], known }: UnansweredRequest) =>
  <Slots>({ items: agents }: { items: readonly AgentRecord<Slots>[] }) =>
    agents.find((agent) => agent.name.trim() === name && !known?.includes(String(agent.id)));

/**
 * Creates an agent only once. After a lost response it looks for the agent in the list, immediately and before the next
 * attempt. `isNew` is false for an agent created by an earlier attempt, which has that attempt's values.
 *
 * `sendChange` cannot do this: it recognizes an earlier attempt only if the form is still the same.
 *
 * @param form a name for the form, which stays when its values change
 */
export async function createOnce<Slots>(
  request: AgentCreateRequest<Slots>,
  userId: string,
  form: string,
): Promise<ApiResult<{ agent: AgentRecord<Slots>; isNew: boolean }>> {
  const read = () => listAgents<Slots>({ agent_type: request.agent_type, specific_user_id: userId });
  const [earlier] = unansweredRequests.of(scopeOf(form));
  if (earlier) {
    // Costly, because a search for buyers follows.
    const { failure } = await awaitEarlier(earlier, true, read, findCreated(earlier));
    if (failure) return failure;
  }
  const current = await readBeforeAction(read);
  if (current.error !== undefined) return current;
  if (earlier) {
    unansweredRequests.forget(earlier.token);
    const agent = findCreated(earlier)(current.data);
    if (agent) return { data: { agent, isNew: false }, status: 200 };
  }
  const creation = unansweredRequests.beginOne(scopeOf(form), request.name.trim(), {
    ms: KEPT_MS,
    known: current.data.items.map(({ id }) => String(id)),
  });
  const response = await resolveOutcome(await createAgent(request), read, findCreated(creation));
  // The next attempt does not wait again.
  if (isOutcomeUnknown(response)) unansweredRequests.keep(creation.token, 0);
  else unansweredRequests.forget(creation.token);
  return response.error === undefined
    ? { ...response, data: { agent: response.data, isNew: true } }
    : response;
}
