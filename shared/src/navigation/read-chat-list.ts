import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { NavigationContextValue } from './navigation-state';

/** Reads the list of chats, or waits for a pending reading. */
export async function readChatList({
  getState,
  subscribe,
}: StoreApi<NavigationContextValue>): Promise<ApiResult<null>> {
  if (!getState().chatListLoading) await getState().refreshConversations(false);
  // A newer reading may have replaced this one.
  if (getState().chatListLoading)
    await new Promise<void>((done) => {
      const stop = subscribe(({ chatListLoading }) => {
        if (chatListLoading) return;
        stop();
        done();
      });
    });
  return getState().chatListFailed
    ? { error: '对话列表加载失败，请稍后重试', status: 0 }
    : { data: null, status: 200 };
}
