import type { StoreApi } from 'zustand';
import {
  buildChatRoute,
  isChatLocation,
  readChatIdFromWindow,
  readChatPathFromWindow,
} from '@/routing/chat-link';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { readChat } from './api';
import type { NavigationContextValue } from './navigation-state';
import { isNewChat, NEW_CHAT_ID } from './new-chat';

/**
 * Keeps the open chat and the address of the chat screen in step; gives the way to stop. Until the list has been
 * read whole the address stays as it came, so that a link into a chat outlives a failed load.
 */
export function followAddress(store: StoreApi<NavigationContextValue>): () => void {
  let restored = false;
  let wasHere = isChatLocation();
  /** The one that was open when the chat screen was left. */
  let left: number | undefined;

  function restore(): void {
    restored = true;
    const { conversations, selectedConversationId, onConversationSelect } = store.getState();
    const wanted = readChatIdFromWindow();
    if (!isChatLocation() || !wanted || !isNewChat(selectedConversationId)) return;
    const chat = conversations.find(({ id }) => String(id) === wanted);
    if (chat) onConversationSelect(chat);
  }

  /** The chat that the address names can be read without the list. */
  async function openUnlisted(): Promise<void> {
    const wanted = isChatLocation() ? readChatIdFromWindow() : null;
    if (!wanted || !isNewChat(store.getState().selectedConversationId)) return;
    const answer = await readChat(Number(wanted));
    const { selectedConversationId, onConversationSelect } = store.getState();
    const isWanted = !restored && isNewChat(selectedConversationId) && readChatIdFromWindow() === wanted;
    if (answer.error === undefined && isWanted) onConversationSelect(answer.data);
  }

  /** The address names the open chat. */
  function write(): void {
    if (!isChatLocation()) return;
    const route = buildChatRoute(store.getState().selectedConversationId);
    if (readChatPathFromWindow() !== route) navigation.navigate(route, { replace: true });
  }

  const stopStore = store.subscribe((state, before) => {
    if (!restored) {
      if (before.chatListLoading && !state.chatListLoading && state.chatListFailed) void openUnlisted();
      if (!state.chatListLoaded || state.chatListLoading) return;
      restore();
    } else if (state.selectedConversationId === before.selectedConversationId) return;
    write();
  });
  const stopRoute = subscribeRoute(() => {
    const isHere = isChatLocation();
    const { conversations, selectedConversationId, besideChatId, ...shell } = store.getState();
    const returns = isHere && !wasHere;
    if (wasHere && !isHere) left = selectedConversationId;
    wasHere = isHere;
    if (!restored) return;
    // A link or the way back to another chat opens that one.
    const wanted = isHere ? readChatIdFromWindow() : null;
    // One that stood beside another screen stays there.
    if (returns && !wanted && besideChatId === selectedConversationId)
      shell.handlerSelectConversationById(conversations.find(({ id }) => id === left)?.id ?? NEW_CHAT_ID);
    if (wanted && wanted !== String(selectedConversationId)) {
      // The favourites on show are another chat's.
      shell.setIsFavoriteMode(false);
      shell.handlerSelectConversationById(Number(wanted));
    } else write();
  });
  return () => {
    stopStore();
    stopRoute();
  };
}
