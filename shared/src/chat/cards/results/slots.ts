import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatCard } from '@/conversation/types';

/** Around a list of prospects in an answer, while the first-use tour explains it. */
export interface ChatCardActionCardWithWalkitProps {
  chatId: number;
  card: ChatCard;
  onPress(): void;
  /** Draws the card; the tour may do more at a press. */
  children(onPress: () => void): ReactNode;
}
export const ChatCardActionCardWithWalkit = defineSlot<ChatCardActionCardWithWalkitProps>(
  'prospect list in the tour',
  ({ onPress, children }) => children(onPress),
);
