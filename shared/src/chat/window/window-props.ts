import type { ChatConversation } from '@/navigation/types';
import type { EmbeddedChatProps } from '@/conversation/slots';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';

/**
 * Props of `ChatWindow`, which is used for the chat page, phones, embedded tabs, shared chats and example
 * previews.
 */
export interface ChatWindowProps extends Pick<
  EmbeddedChatProps,
  | 'composerPlaceholder'
  | 'agentEmptyStateText'
  | 'hideComposerQuickActions'
  | 'renderMessageExtra'
  | 'showBatchActions'
> {
  /** The chat's job is running, even if no answer is being written. */
  isSending: boolean;
  isAuthed: boolean;
  /** The selected chat, or with the mode "sharing" the shared one. */
  selectedConvo: ChatConversation | null;
  isMobile: boolean;
  isVerySmallScreen: boolean;
  scrollEnabled?: boolean;
  mobileOnOpenAgentConfig?: () => void;
  /** "sharing": a read-only shared chat or example. */
  mode?: 'normal' | 'sharing';
  hideHeader?: boolean;
  /** The preview of an example ("case") on desktops: shows the header. */
  casePreviewDesktopHeader?: boolean;
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
  /** Shows a button over an example that repeats its question. */
  onCasePreviewReuse?: () => void;
  /** The window is embedded in another screen. */
  embeddedInSidebar?: boolean;
  onBlockedSidebarAction?: (action: ChatCardSidebarBlockedAction) => void;
  showKbSetupBanner?: boolean;
}
