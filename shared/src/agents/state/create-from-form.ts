import type { ApiResult } from '@/core/http';
import { updateAgent } from '../calls/agents';
import { randomUuid } from '@/core/random-id';
import { createOnce } from '../calls/create-once';
import type { AgentCreateRequest, AgentRecord, AgentUpdateRequest } from '../model/record';

/**
 * Returns the function that creates an agent from a form. If an earlier attempt has created it although its response was lost,
 * that agent is updated with what `changesTo` returns.
 */
export function createAgentCreator<Slots extends object>(userId: () => string) {
  /** The keys of forms start again with each page. */
  const page = randomUuid();
  return async (
    key: number,
    request: AgentCreateRequest<Slots>,
    changesTo: (earlier: AgentRecord<Slots>) => AgentUpdateRequest<Slots>,
  ): Promise<ApiResult<AgentRecord<Slots>>> => {
    const response = await createOnce(request, userId(), `${page} ${key}`);
    if (response.error !== undefined) return response;
    const { agent, isNew } = response.data;
    return isNew ? { ...response, data: agent } : updateAgent(agent.id, changesTo(agent));
  };
}
