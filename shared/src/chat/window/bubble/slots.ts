import { defineSlot } from '@/platform/slots';
import type {
  ActionCompanyBasic,
  ChatCard,
  ChatInterrupt,
  ChatMessage,
  ReportMessageAction,
  TendataMessageAction,
} from '../../types';
import {
  PlainCompanyCard,
  PlainCustomsCard,
  PlainProspectListCard,
  PlainReportCard,
} from './placeholders/PlainCards';
import { InterruptCard as Card } from '../../session/interrupt-card/InterruptCard';

/** What other folders of the chat draw inside a message: its questions and the results it produced. */
export interface InterruptCardProps {
  /** The question's position in its message's `interrupts`. */
  index: number;
  message_id: number;
  chat_id: number;
  /** "disabled": shown, but no longer to be answered. */
  variant: 'default' | 'disabled';
  payload: ChatInterrupt;
  setMessages(change: (messages: ChatMessage[]) => ChatMessage[]): void;
}
export const InterruptCard = defineSlot<InterruptCardProps>('interrupt card', Card);

export interface ReportCardProps {
  action: ReportMessageAction;
  /** Its preview is open beside the chat. */
  isOpen: boolean;
  onPress(): void;
}
export const ReportCard = defineSlot<ReportCardProps>('report card', PlainReportCard);

export interface ProspectListCardProps {
  card: ChatCard;
  chatId: number;
  /** The first-use tour may point at this card. */
  enableWalkit: boolean;
  onPress(): void;
}
export const ProspectListCard = defineSlot<ProspectListCardProps>(
  'prospect list card',
  PlainProspectListCard,
);

export interface CompanyCardProps {
  companyBasic: ActionCompanyBasic;
  onPress(): void;
}
export const CompanyCard = defineSlot<CompanyCardProps>('company card', PlainCompanyCard);

export interface CustomsCardProps {
  action: TendataMessageAction;
  onPress(): void;
}
export const CustomsCard = defineSlot<CustomsCardProps>('customs card', PlainCustomsCard);

export interface BatchActionsProps {
  message: ChatMessage;
  /** Only the newest answer offers to go on from it. */
  enabled: boolean;
}
export const BatchActions = defineSlot<BatchActionsProps>('batch actions', () => null);
