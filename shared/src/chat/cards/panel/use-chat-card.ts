import { useEffect } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { useCustomerContext } from '@/prospects/store/store';
import { useFeed, type MessageFeed } from '../../window/model/message-feed';
import { findChatCardInMessages, type FoundCard } from './find-card';
import { recordChatCardOnConversation } from './record-card';

/**
 * The list of prospects that a chat has, and how many companies are in it: what the chat's record says, else what its messages do.
 * @param mayNote whether the record learns what was found
 */
export function useChatCard(
  chatId: number,
  conversation: ChatConversation | null,
  feed: MessageFeed,
  mayNote: boolean,
): { card: FoundCard | null; count: number } {
  const navigation = navigationContext.useStoreApi();
  const found = useFeed(feed, findChatCardInMessages);
  const recorded = conversation?.id === chatId ? conversation.chat_card_id : null;
  const card: FoundCard | null = recorded
    ? {
        id: recorded,
        name:
          conversation?.chat_card_name?.trim() ||
          conversation?.chat_card_title?.trim() ||
          (found?.id === recorded ? found.name : ''),
      }
    : found;
  const isNews = mayNote && !recorded && found !== null;
  useEffect(() => {
    if (isNews) recordChatCardOnConversation(navigation, chatId, found);
  }, [isNews, navigation, chatId, found]);

  const readCount = useCustomerContext(({ cardCounts }) => cardCounts[card?.id ?? 0]);
  return { card, count: readCount ?? (recorded ? conversation?.prospect_company_count : null) ?? 0 };
}
