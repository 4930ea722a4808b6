import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { NavigationContextValue } from './navigation-state';
import { readChatList } from './read-chat-list';
import type { ChatConversation } from './types';

/**
 * Finds a chat in the list, or returns null. If it is missing, the list is read again once, because the chat
 * may have been created on another device.
 */
export async function findChat(
  store: StoreApi<NavigationContextValue>,
  chatId: number | string,
): Promise<ApiResult<ChatConversation | null>> {
  const listed = () => store.getState().conversations.find(({ id }) => String(id) === String(chatId));
  const list = listed() ? null : await readChatList(store);
  const chat = listed() ?? null;
  return !chat && list?.error !== undefined ? list : { data: chat, status: 200 };
}
