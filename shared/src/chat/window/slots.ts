import type { ReactNode } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatConversation } from '@/navigation/types';
import type { WindowFlags } from './model/flags';

/** Places in the window that `fill-slots.ts` fills, with their props. */

/** An example chat. */
export interface CasePreviewItem {
  id: string | number;
  title: string;
  description?: string;
  prompt: string;
  sharingHash: string;
}
/** Promotions and gifts that float over a chat. */
export interface ChatOffersProps {
  contentWidth: number;
  promotions: WindowFlags['promotions'];
  offersMemberGift: boolean;
  /** Called when the gift's own code has reserved its turn among the automatic dialogs. */
  onGiftTurnReserved(): void;
  /** Distance from the bottom of the window, in px. */
  bottom: number;
  /** Floating elements must not cover it. */
  composer: HTMLElement;
}
export const ChatOffers = defineSlot<ChatOffersProps>('offers');

/** On phones an example has no side panel; its companies open over it. */
export interface SharedCaseActions {
  onOpenSharingProspects(): void;
  onOpenSharingCompanyDetail(companyId: number): void;
}
export interface CaseReuse {
  onReuse(): void;
}
interface CasePreviewProps {
  item: CasePreviewItem;
  isMobile: boolean;
  onClose(): void;
  /** Called after the preview has closed. */
  onReuse(prompt: string): void;
  /** Renders the shared chat after its group was loaded into the sharing store. */
  renderChat(conversation: ChatConversation, sharing: SharedCaseActions, reuse: CaseReuse): ReactNode;
}
export const CasePreview = defineSlot<CasePreviewProps>('case preview');

interface LinkPreviewProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose(): void;
}
export const LinkPreview = defineSlot<LinkPreviewProps>('link preview');
