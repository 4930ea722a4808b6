import { readBody, sendChange, type ApiResult } from '@/core/http';
import type { Finding } from '@/core/http/once';
import { showGlobalErrorNotice } from '@/design/theme';
import { isNewChat } from './new-chat';
import type { ChatConversation } from './types';

const FAILED = '创建会话失败，请重试';
/** Ids of chats that were created here and to which nothing has been sent. */
export const emptyChats = new Set<string>();

/**
 * Creates a chat. On failure it shows the error and returns it, unless `signal` has aborted the request.
 *
 * @param outcome how it is found if the response is lost; "followed" if the caller looks for it before it creates another one
 */
export async function createChat<State = never>(
  name: string,
  agentId: number | null | undefined,
  outcome: 'followed' | Finding<ChatConversation, State>,
  signal?: AbortSignal,
): Promise<ApiResult<ChatConversation>> {
  const response = await sendChange(
    'POST',
    '/chats',
    { name, ...(agentId ? { agent_id: agentId } : {}) },
    outcome,
    {
      signal,
      parse: (answer: ApiResult<{ data?: ChatConversation }>) =>
        readBody(answer, ({ data }) => (data?.id ? data : undefined), FAILED),
    },
  );
  if (response.error !== undefined) showGlobalErrorNotice(response, { fallback: FAILED });
  else emptyChats.add(String(response.data.id));
  return response;
}

/** Inserts a created chat into the list, after the unsaved new chat. */
export function withCreatedChat(chats: ChatConversation[], created: ChatConversation): ChatConversation[] {
  const others = chats.filter(({ id }) => id !== created.id);
  return [...others.filter(({ id }) => isNewChat(id)), created, ...others.filter(({ id }) => !isNewChat(id))];
}
