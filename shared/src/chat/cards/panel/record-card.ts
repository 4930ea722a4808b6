import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import type { FoundCard } from './find-card';

/** Stores the chat's prospect list and its name in the chat's local record. Sends nothing to the service. */
export function recordChatCardOnConversation(
  navigation: StoreApi<NavigationContextValue>,
  chatId: number,
  card: FoundCard,
): void {
  const isOutdated = (chat: ChatConversation | null): chat is ChatConversation =>
    chat?.id === chatId &&
    (chat.chat_card_id !== card.id || (card.name !== '' && chat.chat_card_name !== card.name));
  const withCard = (chat: ChatConversation): ChatConversation => ({
    ...chat,
    chat_card_id: card.id,
    ...(card.name && { chat_card_name: card.name }),
  });
  const { conversations, setConversations, setSelectedConversation } = navigation.getState();
  if (conversations.some(isOutdated))
    setConversations((chats) => chats.map((chat) => (isOutdated(chat) ? withCard(chat) : chat)));
  // The open chat may be missing from the list, so its record is updated too.
  const { selectedConversation } = navigation.getState();
  if (isOutdated(selectedConversation)) setSelectedConversation(withCard(selectedConversation));
}
