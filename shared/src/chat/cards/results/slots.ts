import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatCard } from '@/conversation/types';

export interface ChatCardActionCardWithWalkitProps {
  chatId: number;
  card: ChatCard;
  onPress(): void;
  /** Renders the card; the tour may extend `onPress`. */
  children(onPress: () => void): ReactNode;
}
/** Lets the first-use tour wrap the card of a prospect list. */
export const ChatCardActionCardWithWalkit = defineSlot<ChatCardActionCardWithWalkitProps>(
  'prospect list in the tour',
  { placeholder: ({ onPress, children }) => children(onPress) },
);
