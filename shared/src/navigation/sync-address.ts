import type { StoreApi } from 'zustand';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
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

/** The chat that this window had open on the chat screen, for after a reload on another screen. */
const LAST_CHAT_KEY = 'sw.navigation.last-chat';

/**
 * Synchronises the open chat with the chat screen's address; returns a function to stop. The address stays
 * unchanged until the list has been read, so that a link to a chat still works after a failed load.
 */
export function syncAddress(store: StoreApi<NavigationContextValue>): () => void {
  let isRestored = false;
  let wasOnChatScreen = isChatLocation();
  /** The chat of the address, opened before the list was read. */
  let openedEarly: number | undefined;
  /** The chat that was open when the user left the chat screen. */
  let lastChatId: number | undefined;

  function restore(): void {
    isRestored = true;
    const { conversations, selectedConversationId, onConversationSelect, addNewChat } = store.getState();
    if (openedEarly === selectedConversationId && !conversations.some(({ id }) => id === openedEarly))
      return addNewChat();
    const addressedId = isChatLocation()
      ? readChatIdFromWindow()
      : readItemSync('sessionStorage', LAST_CHAT_KEY);
    if (!addressedId || !isNewChat(selectedConversationId)) return;
    const chat = conversations.find(({ id }) => String(id) === addressedId);
    if (chat) onConversationSelect(chat);
  }

  /** Opens the address's chat without the list, which is still being read or could not be read. */
  async function openUnlisted(): Promise<void> {
    const addressedId = isChatLocation() ? readChatIdFromWindow() : null;
    if (!addressedId || !isNewChat(store.getState().selectedConversationId)) return;
    const response = await readChat(Number(addressedId));
    const { selectedConversationId, onConversationSelect } = store.getState();
    const isStillAddressed =
      !isRestored && isNewChat(selectedConversationId) && readChatIdFromWindow() === addressedId;
    if (response.error !== undefined || !isStillAddressed) return;
    if (!store.getState().chatListFailed) openedEarly = response.data.id;
    onConversationSelect(response.data);
  }

  /** Writes the open chat into the address. */
  function updateAddress(): void {
    if (!isChatLocation()) return;
    const { selectedConversationId } = store.getState();
    writeItemSync('sessionStorage', LAST_CHAT_KEY, String(selectedConversationId));
    const route = buildChatRoute(selectedConversationId);
    if (readChatPathFromWindow() !== route) navigation.navigate(route, { replace: true });
  }

  const stopStore = store.subscribe((state, before) => {
    if (!isRestored) {
      const isStarting = !before.chatListLoading && state.chatListLoading;
      const hasFailed = before.chatListLoading && !state.chatListLoading && state.chatListFailed;
      // The list of a large account takes seconds.
      if (isStarting || hasFailed) void openUnlisted();
      if (!state.chatListLoaded || state.chatListLoading) return;
      restore();
    } else if (state.selectedConversationId === before.selectedConversationId) return;
    updateAddress();
  });
  const stopRoute = subscribeRoute(() => {
    const isOnChatScreen = isChatLocation();
    const { conversations, selectedConversationId, besideChatId, ...shell } = store.getState();
    const returns = isOnChatScreen && !wasOnChatScreen;
    if (wasOnChatScreen && !isOnChatScreen) lastChatId = selectedConversationId;
    wasOnChatScreen = isOnChatScreen;
    if (!isRestored) return;
    // A link or back navigation to another chat opens it.
    const addressedId = isOnChatScreen ? readChatIdFromWindow() : null;
    // A chat that was open beside another screen does not move to the chat screen.
    if (returns && !addressedId && besideChatId === selectedConversationId)
      shell.handlerSelectConversationById(
        conversations.find(({ id }) => id === lastChatId)?.id ?? NEW_CHAT_ID,
      );
    if (addressedId && addressedId !== String(selectedConversationId)) {
      // The visible favourites belong to another chat.
      shell.setIsFavoriteMode(false);
      shell.handlerSelectConversationById(Number(addressedId));
    } else updateAddress();
  });
  return () => {
    stopStore();
    stopRoute();
  };
}
