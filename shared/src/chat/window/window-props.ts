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
  isSending: boolean;
  isAuthed: boolean;
  selectedConvo: ChatConversation | null;
  isMobile: boolean;
  isVerySmallScreen: boolean;
  scrollEnabled?: boolean;
  mobileOnOpenAgentConfig?: () => void;
  mode?: 'normal' | 'sharing';
  hideHeader?: boolean;
  casePreviewDesktopHeader?: boolean;
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
  onCasePreviewReuse?: () => void;
  embeddedInSidebar?: boolean;
  onBlockedSidebarAction?: (action: ChatCardSidebarBlockedAction) => void;
  showKbSetupBanner?: boolean;
}
