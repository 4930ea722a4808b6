import type { StoreApi } from 'zustand';
import {
  buildChatRoute,
  isChatLocation,
  readChatIdFromWindow,
  readChatPathFromWindow,
} from '@/routing/chat-link';
import { navigation, subscribeRoute } from '@/routing/navigation';
import type { NavigationContextValue } from './navigation-state';
import { isNewChat } from './new-chat';

/**
 * Keeps the open chat and the address of the chat screen in step; gives the way to stop. Until the list has been
 * read whole the address stays as it came, so that a link into a chat outlives a failed load.
 */
export function followAddress(store: StoreApi<NavigationContextValue>): () => void {
  let restored = false;

  function restore(): void {
    restored = true;
    const { conversations, selectedConversationId, onConversationSelect } = store.getState();
    const wanted = readChatIdFromWindow();
    if (!isChatLocation() || !wanted || !isNewChat(selectedConversationId)) return;
    const chat = conversations.find(({ id }) => String(id) === wanted);
    if (chat) onConversationSelect(chat);
  }

  /** The address names the open chat. */
  function write(): void {
    if (!isChatLocation()) return;
    const route = buildChatRoute(store.getState().selectedConversationId);
    if (readChatPathFromWindow() !== route) navigation.navigate(route, { replace: true });
  }

  const stopStore = store.subscribe((state, before) => {
    if (!restored) {
      if (!state.chatListLoaded || state.chatListLoading) return;
      restore();
    } else if (state.selectedConversationId === before.selectedConversationId) return;
    write();
  });
  const stopRoute = subscribeRoute(() => {
    if (!restored) return;
    // A link or the way back to another chat opens that one.
    const wanted = isChatLocation() ? readChatIdFromWindow() : null;
    const { selectedConversationId, handlerSelectConversationById } = store.getState();
    if (wanted && wanted !== String(selectedConversationId)) handlerSelectConversationById(Number(wanted));
    else write();
  });
  return () => {
    stopStore();
    stopRoute();
  };
}
