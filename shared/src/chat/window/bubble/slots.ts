import { defineSlot } from '@/platform/slots';
import type {
  ActionCompanyBasic,
  ChatCard,
  ChatMessage,
  ReportMessageAction,
  TendataMessageAction,
} from '../../types';
import { ChatBatchActions } from '../../cards/follow-ups/ChatBatchActions';
import { CompanyResultCard } from '../../cards/results/CompanyResultCard';
import { CustomsResultCard } from '../../cards/results/CustomsResultCard';
import { ProspectListResultCard } from '../../cards/results/ProspectListResultCard';
import { ReportResultCard } from '../../cards/results/ReportResultCard';

/** What `chat/cards` draws inside and under a message: the results it produced, and ways to go on from them. */
export interface ReportCardProps {
  action: ReportMessageAction;
  /** Its preview is open beside the chat. */
  isOpen: boolean;
  onPress(): void;
}
export const ReportCard = defineSlot<ReportCardProps>('report card', ReportResultCard);

export interface ProspectListCardProps {
  card: ChatCard;
  chatId: number;
  /** The first-use tour may point at this card. */
  enableWalkit: boolean;
  onPress(): void;
}
export const ProspectListCard = defineSlot<ProspectListCardProps>(
  'prospect list card',
  ProspectListResultCard,
);

export interface CompanyCardProps {
  companyBasic: ActionCompanyBasic;
  onPress(): void;
}
export const CompanyCard = defineSlot<CompanyCardProps>('company card', CompanyResultCard);

export interface CustomsCardProps {
  action: TendataMessageAction;
  onPress(): void;
}
export const CustomsCard = defineSlot<CustomsCardProps>('customs card', CustomsResultCard);

export interface BatchActionsProps {
  message: ChatMessage;
  /** Only the newest answer offers to go on from it. */
  enabled: boolean;
}
export const BatchActions = defineSlot<BatchActionsProps>('batch actions', ChatBatchActions);
