import type { ApiResult } from '@/core/http';
import { updateAgent } from '../calls/agents';
import { createOnce, creationMemory, type CreationMemory } from '../calls/create-once';
import type { AgentCreateRequest, AgentRecord, AgentUpdateRequest } from '../model/record';

/**
 * Returns the function that creates an agent from a form. If an earlier attempt has created it although its response was lost,
 * that agent is updated with what `changesTo` returns.
 */
export function createAgentCreator<Slots extends object>(userId: () => string) {
  /** By form key. */
  const memories = new Map<number, CreationMemory>();
  return async (
    key: number,
    request: AgentCreateRequest<Slots>,
    changesTo: (earlier: AgentRecord<Slots>) => AgentUpdateRequest<Slots>,
  ): Promise<ApiResult<AgentRecord<Slots>>> => {
    const memory = memories.get(key) ?? creationMemory();
    memories.set(key, memory);
    const response = await createOnce(request, userId(), memory);
    if (response.error !== undefined) return response;
    const { agent, isNew } = response.data;
    return isNew ? { ...response, data: agent } : updateAgent(agent.id, changesTo(agent));
  };
}
