import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatCard } from '@/conversation/types';

/** A list of prospects in an answer is a station of the first-use tour; the domain that owns the tour fills this. */
export interface ProspectListTourProps {
  chatId: number;
  card: ChatCard;
  onPress(): void;
  /** Draws the card; the tour may do more at a press. */
  children(onPress: () => void): ReactNode;
}
export const ProspectListTour = defineSlot<ProspectListTourProps>(
  'prospect list in the tour',
  ({ onPress, children }) => children(onPress),
);
