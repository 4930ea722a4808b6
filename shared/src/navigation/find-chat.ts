import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { NavigationContextValue } from './navigation-state';
import { readChatList } from './read-chat-list';
import type { ChatConversation } from './types';

/**
 * Finds a chat in the list; null where there is none. One that is missing may have begun on another device since the list
 * was read, so the list is read again once.
 */
export async function findChat(
  shell: StoreApi<NavigationContextValue>,
  chatId: number | string,
): Promise<ApiResult<ChatConversation | null>> {
  const listed = () => shell.getState().conversations.find(({ id }) => String(id) === String(chatId));
  const list = listed() ? null : await readChatList(shell);
  const chat = listed() ?? null;
  return !chat && list?.error !== undefined ? list : { data: chat, status: 200 };
}
