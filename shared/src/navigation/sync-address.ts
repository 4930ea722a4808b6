import type { StoreApi } from 'zustand';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { buildChatRoute, isChatLocation, readChatIdFromWindow } from '@/routing/chat-link';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { getNormalizedWebPathFromWindow } from '@/routing/web-path';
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
  /** The list was read, and the chat of the address, or the last one, was opened. */
  let isRestored = false;
  let isOnChatScreen = isChatLocation();
  /** The chat of the address, opened while the list was being read. */
  let openedEarly: number | undefined;
  /** The chat that was open when the user left the chat screen. */
  let lastChatId: number | undefined;

  function restore(): void {
    isRestored = true;
    const { conversations, selectedConversationId, onConversationSelect, addNewChat } = store.getState();
    // Some chats belong to other screens and are not listed.
    const isEarlyChatListed = conversations.some(({ id }) => id === openedEarly);
    if (openedEarly === selectedConversationId && !isEarlyChatListed) return addNewChat();
    const wantedId = isChatLocation()
      ? readChatIdFromWindow()
      : readItemSync('sessionStorage', LAST_CHAT_KEY);
    const chat = conversations.find(({ id }) => String(id) === wantedId);
    if (chat && isNewChat(selectedConversationId)) onConversationSelect(chat);
  }

  /** Opens the address's chat without the list, which is still being read or could not be read. */
  async function openUnlisted(): Promise<void> {
    const addressedId = isChatLocation() ? readChatIdFromWindow() : null;
    if (!addressedId || !isNewChat(store.getState().selectedConversationId)) return;
    const response = await readChat(Number(addressedId));
    const { selectedConversationId, chatListFailed, onConversationSelect } = store.getState();
    const isStillAddressed =
      !isRestored && isNewChat(selectedConversationId) && readChatIdFromWindow() === addressedId;
    if (response.error !== undefined || !isStillAddressed) return;
    if (!chatListFailed) openedEarly = response.data.id;
    onConversationSelect(response.data);
  }

  /** Writes the open chat into the address. */
  function updateAddress(): void {
    if (!isChatLocation()) return;
    const { selectedConversationId } = store.getState();
    writeItemSync('sessionStorage', LAST_CHAT_KEY, String(selectedConversationId));
    const route = buildChatRoute(selectedConversationId);
    if (getNormalizedWebPathFromWindow() !== route) navigation.navigate(route, { replace: true });
  }

  const stopStore = store.subscribe((state, before) => {
    if (isRestored) {
      if (state.selectedConversationId !== before.selectedConversationId) updateAddress();
      return;
    }
    const isStarting = !before.chatListLoading && state.chatListLoading;
    const hasFailed = before.chatListLoading && !state.chatListLoading && state.chatListFailed;
    // The list of a large account takes seconds.
    if (isStarting || hasFailed) void openUnlisted();
    if (!state.chatListLoaded || state.chatListLoading) return;
    restore();
    updateAddress();
  });
  const stopRoute = subscribeRoute(() => {
    const wasOnChatScreen = isOnChatScreen;
    isOnChatScreen = isChatLocation();
    const { conversations, selectedConversationId, besideChatId, ...actions } = store.getState();
    if (wasOnChatScreen && !isOnChatScreen) lastChatId = selectedConversationId;
    if (!isRestored || !isOnChatScreen) return;
    const addressedId = readChatIdFromWindow();
    // A link or back navigation to another chat opens it.
    if (addressedId && addressedId !== String(selectedConversationId)) {
      // The visible favourites belong to the previous chat.
      actions.setIsFavoriteMode(false);
      actions.handlerSelectConversationById(Number(addressedId));
      return;
    }
    // A chat that was open beside another screen does not move to the chat screen.
    if (!wasOnChatScreen && !addressedId && besideChatId === selectedConversationId) {
      const lastChat = conversations.find(({ id }) => id === lastChatId);
      actions.handlerSelectConversationById(lastChat?.id ?? NEW_CHAT_ID);
    }
    updateAddress();
  });
  return () => {
    stopStore();
    stopRoute();
  };
}
