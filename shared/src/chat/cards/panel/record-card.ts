import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import type { FoundCard } from './find-card';

/** Notes on the chat's records which list of prospects it has, and by what name. The service is told nothing. */
export function recordChatCardOnConversation(
  navigation: StoreApi<NavigationContextValue>,
  chatId: number,
  card: FoundCard,
): void {
  const isNews = (chat: ChatConversation | null): chat is ChatConversation =>
    chat?.id === chatId &&
    (chat.chat_card_id !== card.id || (card.name !== '' && chat.chat_card_name !== card.name));
  const noted = (chat: ChatConversation): ChatConversation => ({
    ...chat,
    chat_card_id: card.id,
    ...(card.name && { chat_card_name: card.name }),
  });
  const { conversations, setConversations, setSelectedConversation } = navigation.getState();
  if (conversations.some(isNews))
    setConversations((chats) => chats.map((chat) => (isNews(chat) ? noted(chat) : chat)));
  // The open chat takes its record from the list, where it is listed.
  const { selectedConversation } = navigation.getState();
  if (isNews(selectedConversation)) setSelectedConversation(noted(selectedConversation));
}
