import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatCard } from '@/conversation/types';
import type { ProspectCompany } from '@/prospects/data/company';

/** Picks companies of a list for an assistant's outreach pool. The outreach domain brings it. */
export interface OutreachProspectJoinProps {
  visible: boolean;
  agentId: number;
  companies: readonly ProspectCompany[];
  loading: boolean;
  hint: string;
  onClose(): void;
}
export const OutreachProspectJoin = defineSlot<OutreachProspectJoinProps>('outreach join');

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
