import type { RefObject } from 'react';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';
import type { ChatConversation } from '@/navigation/types';
import type { MessageSource } from '../../window/model/message-source';

/** Controls of the side panel for header and window. */
export interface SidePanelControls {
  rightPanelOpen: boolean;
  /** The chat's prospect list; null without one, and in shared chats. */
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
  /** Renders nothing; requests to open something are passed to `onBlockedSidebarAction`. */
  disableChatCardSidebar: boolean;
  onBlockedSidebarAction: ((action: ChatCardSidebarBlockedAction) => void) | undefined;
  /** Until this time, opening another chat keeps the panel's tabs: a request to the composer has opened it. */
  skipChatCardCloseUntilMsRef: RefObject<number>;
  /** Given if the surrounding screen shows the companies of a shared chat itself. */
  onOpenSharingProspects: (() => void) | undefined;
  /** On phones, replaces the panel's own settings of the agent. */
  mobileOnOpenAgentConfig: (() => void) | undefined;
  /** Called whenever a control changes. */
  onControls(controls: SidePanelControls): void;
}
