import { useEffect } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { useCustomerContext } from '@/prospects/store/store';
import { useFeed, type MessageFeed } from '../../window/model/message-feed';
import { findChatCardInMessages, type FoundCard } from './find-card';
import { recordChatCardOnConversation } from './record-card';

/**
 * Returns a chat's prospect list and its number of companies, from the chat's record or else from its messages.
 * @param canRecord whether a list found in the messages is added to the record
 */
export function useChatCard(
  chatId: number,
  conversation: ChatConversation | null,
  feed: MessageFeed,
  canRecord: boolean,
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
  const isUnrecorded = canRecord && !recorded && found !== null;
  useEffect(() => {
    if (isUnrecorded) recordChatCardOnConversation(navigation, chatId, found);
  }, [isUnrecorded, navigation, chatId, found]);

  const readCount = useCustomerContext(({ cardCounts }) => cardCounts[card?.id ?? 0]);
  return { card, count: readCount ?? (recorded ? conversation?.prospect_company_count : null) ?? 0 };
}
