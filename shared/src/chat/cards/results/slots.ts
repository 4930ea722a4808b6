import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatCard } from '@/conversation/types';

/** Wraps a prospect list's card in an answer while the first-use tour explains it. */
export interface ChatCardActionCardWithWalkitProps {
  chatId: number;
  card: ChatCard;
  onPress(): void;
  /** Renders the card; the tour may extend `onPress`. */
  children(onPress: () => void): ReactNode;
}
export const ChatCardActionCardWithWalkit = defineSlot<ChatCardActionCardWithWalkitProps>(
  'prospect list in the tour',
  { placeholder: ({ onPress, children }) => children(onPress) },
);
