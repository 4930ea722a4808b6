import type { ReactNode, RefObject } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatConversation } from '@/navigation/types';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';
import type { ComposerInterrupt } from '@/conversation/types';
import type { WindowFlags } from './model/flags';
import type { MessageSource } from './model/message-source';

/** Props of the window's parts. Parts of other domains are slots: `ChatOffers.fill(…)`. */

/** One instance is moved between landing page and dock, so text, attachments and focus survive the first message. */
export interface ComposerProps {
  /** -1 if the chat has not been created yet. */
  chatId: number;
  /** The chat's job is running, even if no answer is being written. */
  hasRunningJob?: boolean | undefined;
  isPhone: boolean;
  /** The open question of the newest answer, shown above the text box. */
  composerInterrupt: ComposerInterrupt | null;
  /** Position of the quick actions: inside the box, or as a row above or below it in an empty chat. */
  quickActions: 'inside' | 'above' | 'below' | 'none';
  disableWalkit: boolean;
  placeholder?: string | undefined;
}

/** Controls of the side panel for header and window. */
export interface SidePanelControls {
  rightPanelOpen: boolean;
  /** The chat's prospect list, if it has one. */
  prospects: { count: number } | null;
  /** Opens the prospect list, or closes the panel. */
  handleOpenCurrentChatCardSidebar(): void;
  /** Opens or closes the settings of the chat's agent. */
  handleToggleAgentSidebar(): void;
  closeRightPanel(): void;
}
export interface SidePanelProps {
  chatId: number;
  conversation: ChatConversation | null;
  mode: 'normal' | 'sharing';
  source: MessageSource;
  isPhone: boolean;
  /** Renders nothing; requests to open something are passed to `onBlockedSidebarAction`. */
  disableChatCardSidebar: boolean;
  onBlockedSidebarAction?: ((action: ChatCardSidebarBlockedAction) => void) | undefined;
  /** Until this time, opening another chat keeps the panel's tabs: a request to the composer has opened it. */
  skipChatCardCloseUntilMsRef: RefObject<number>;
  /** Given if the surrounding screen shows the companies of a shared chat itself. */
  onOpenSharingProspects?: (() => void) | undefined;
  /** On phones, replaces the panel's own settings of the agent. */
  mobileOnOpenAgentConfig?: (() => void) | undefined;
  /** Called whenever a control changes. */
  onControls(controls: SidePanelControls): void;
}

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
