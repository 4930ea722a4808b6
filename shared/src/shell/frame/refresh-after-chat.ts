import type { StoreApi } from 'zustand';
import { latestRun } from '@/platform/latest-run';
import { pause } from '@/platform/pause';
import type { NavigationContextValue } from '@/navigation/navigation-state';
import { isNewChat } from '@/navigation/new-chat';

/** A list of this length takes several requests. */
const LONG_LIST = 100;
const REST_MS = 2000;
const restOfList = latestRun();

/**
 * Refreshes the list of chats when the user returns to it from a chat. Of a long list, only the latest chats are read
 * at once. The rest follows when the list has been drawn, and only once if the user returns several times.
 */
export async function refreshAfterChat({ getState }: StoreApi<NavigationContextValue>): Promise<void> {
  const isCurrent = restOfList.start();
  const { conversations, refreshConversations } = getState();
  if (conversations.length > LONG_LIST) {
    void refreshConversations(false, conversations.find(({ id }) => !isNewChat(id))?.id);
    await pause(REST_MS);
    if (!isCurrent()) return;
  }
  void refreshConversations(false);
}
