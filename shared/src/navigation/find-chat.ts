import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { NavigationContextValue } from './navigation-state';
import type { ChatConversation } from './types';

const LIST_UNREAD = { error: '对话列表加载失败，请稍后重试', status: 0 };

type Shell = StoreApi<NavigationContextValue>;

/** Resolves once no reading of the list is under way: a newer one takes the place of the one that was awaited. */
function listSettled({ getState, subscribe }: Shell): Promise<void> {
  return new Promise((settle) => {
    if (!getState().chatListLoading) return settle();
    const unsubscribe = subscribe(({ chatListLoading }) => {
      if (chatListLoading) return;
      unsubscribe();
      settle();
    });
  });
}

/**
 * Finds a chat in the list; null where there is none. One that is missing may have begun on another device since the list
 * was read, so the list is read again once.
 */
export async function findChat(
  shell: Shell,
  chatId: number | string,
): Promise<ApiResult<ChatConversation | null>> {
  const listed = () => shell.getState().conversations.find(({ id }) => String(id) === String(chatId));
  if (!listed()) {
    await shell.getState().refreshConversations(false);
    await listSettled(shell);
  }
  const chat = listed();
  return chat || !shell.getState().chatListFailed ? { data: chat ?? null, status: 200 } : LIST_UNREAD;
}
