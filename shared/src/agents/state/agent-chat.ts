import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { awaitResult, GATEWAY_TIMEOUT, LATE_MS } from '@/core/http/lost-response';
import { KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { getAgent } from '../calls/agents';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { chatOfAgent, withChat } from '../model/run-chat';
import type { AgentList } from './list';

/**
 * Requests a new chat for the agent. After a 504, the service may still create it. So the next attempt first waits until the agent's
 * record has a new chat, and creates one only if none appears: with two chats, two windows could each start a run.
 */
async function requestChat(agent: AcquisitionAgent): Promise<ApiResult<ChatConversation>> {
  const { id: agent_id, name } = agent;
  const request = unansweredRequests.beginOne('agent-chat', String(agent_id), { ms: KEPT_MS });
  const findLateChat = (current: AcquisitionAgent) => {
    const id = chatOfAgent(current);
    return id === null || id === chatOfAgent(agent) ? undefined : { id, name, agent_id };
  };
  const lateChat = request.isRepeated
    ? await awaitResult(() => getAgent<AgentPromptSlots>(agent_id), findLateChat, LATE_MS)
    : undefined;
  const response = lateChat ? { data: lateChat, status: 200 } : await createChat(name, agent_id);
  if (response.status !== GATEWAY_TIMEOUT) unansweredRequests.forget(request.token);
  return response;
}

/** Creates a chat for the agent's runs, in place of an earlier one. Returns null if that fails; `createChat` then notifies the user. */
export async function createAgentChat(
  agent: AcquisitionAgent,
  list: AgentList,
  navigation: StoreApi<NavigationContextValue>,
): Promise<ChatConversation | null> {
  const response = await requestChat(agent);
  if (response.error !== undefined) return null;
  const created = response.data;
  list.change((agents) =>
    agents.map((other) => (other.id === agent.id ? withChat(other, created.id) : other)),
  );
  navigation.getState().setConversations((chats) => withCreatedChat(chats, created));
  return created;
}
