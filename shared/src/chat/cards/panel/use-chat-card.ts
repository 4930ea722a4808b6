import { useEffect } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { useCustomerContext } from '@/prospects/store/store';
import { useFeed, type MessageFeed } from '../../window/model/message-feed';
import { findChatCardInMessages, type FoundCard } from './find-card';
import { recordChatCardOnConversation } from './record-card';

/**
 * Returns a chat's prospect list and how many companies it has. The list is taken from the chat's record, or else from its messages.
 * @param canRecord whether a list found in the messages is added to the record
 */
export function useChatCard(
  chatId: number,
  conversation: ChatConversation | null,
  feed: MessageFeed,
  canRecord: boolean,
): { card: FoundCard | null; count: number } {
  const navigationStore = navigationContext.useStoreApi();
  const cardInMessages = useFeed(feed, findChatCardInMessages);
  const recordedCardId = conversation?.chat_card_id;
  const card: FoundCard | null = recordedCardId
    ? {
        id: recordedCardId,
        name:
          conversation.chat_card_name?.trim() ||
          conversation.chat_card_title?.trim() ||
          (cardInMessages?.id === recordedCardId ? cardInMessages.name : ''),
      }
    : cardInMessages;
  const isUnrecorded = canRecord && !recordedCardId && cardInMessages !== null;
  useEffect(() => {
    if (isUnrecorded) recordChatCardOnConversation(navigationStore, chatId, cardInMessages);
  }, [isUnrecorded, navigationStore, chatId, cardInMessages]);

  const loadedCount = useCustomerContext(({ cardCounts }) => cardCounts[card?.id ?? 0]);
  const recordedCount = recordedCardId ? conversation.prospect_company_count : undefined;
  return { card, count: loadedCount ?? recordedCount ?? 0 };
}
