import type { ReactNode, RefObject } from 'react';
import { defineSlot } from '@/platform/slots';
import type { ChatConversation } from '@/navigation/types';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';
import type { ComposerInterrupt } from '@/conversation/types';
import type { WindowFlags } from './model/flags';
import type { MessageSource } from './model/message-source';

/** What each part of the window gets. Those that other domains bring are slots: `ChatOffers.fill(…)`. */

/** The same instance serves the landing and the dock, so text, attachments and focus outlive the first message. */
export interface ComposerProps {
  /** -1 while the service does not know the chat. */
  chatId: number;
  isAuthed: boolean;
  isSending: boolean;
  isPhone: boolean;
  isVerySmallScreen: boolean;
  /** The open question of the newest answer; it is answered above the text box. */
  composerInterrupt: ComposerInterrupt | null;
  /** Where the quick actions stand: as a button in the box, or as a row beside it in an empty chat. */
  quickActions: 'inside' | 'above' | 'below' | 'none';
  disableTour: boolean;
  placeholder?: string | undefined;
}

/** What header and window may do with the panel. */
export interface SidePanelControls {
  rightPanelOpen: boolean;
  /** The chat's list of prospects, where it has one. */
  prospects: { count: number } | null;
  handleOpenCurrentChatCardSidebar(): void;
  handleToggleAgentSidebar(): void;
  handleToggleSharingChatCardSidebar(): void;
  closeRightPanel(): void;
}
export interface SidePanelProps {
  chatId: number;
  conversation: ChatConversation | null;
  mode: 'normal' | 'sharing';
  source: MessageSource;
  isPhone: boolean;
  /** Draws nothing; whatever it is asked to open goes to `onBlockedSidebarAction`. */
  disableChatCardSidebar: boolean;
  onBlockedSidebarAction?: ((action: ChatCardSidebarBlockedAction) => void) | undefined;
  /** A chat switch before this moment (ms since the epoch) keeps the open tabs. */
  skipChatCardCloseUntilMsRef: RefObject<number>;
  mobileOnOpenAgentConfig?: (() => void) | undefined;
  onOpenSharingProspects?: (() => void) | undefined;
  /** Told whenever one of them changes. */
  onControls(controls: SidePanelControls): void;
}

/** A finished chat shown as an example of what can be asked. */
export interface CasePreviewItem {
  id: string | number;
  title: string;
  description?: string;
  prompt: string;
  sharingHash: string;
}
/** Cards and gifts that float over a chat. */
export interface ChatOffersProps {
  contentWidth: number;
  promotions: WindowFlags['promotions'];
  offersMemberGift: boolean;
  /** From now on the gift keeps its place among what opens by itself. */
  onGiftPlaceTaken(): void;
  /** Distance from the window's lower edge. */
  bottom: number;
  /** Nothing may stand over it. */
  composer: HTMLElement;
}
export const ChatOffers = defineSlot<ChatOffersProps>('offers');

/** On phones a case has no panel beside it: its companies open over it. */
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
  /** Called once the preview has gone. */
  onReuse(prompt: string): void;
  /** Draws the shared chat once its group is in the sharing store. */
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
