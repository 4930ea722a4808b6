import type { ChatConversation } from '@/navigation/types';
import type { ChatMessage } from '@/conversation/types';
import type { ChatCardSidebarBlockedAction } from '../cards/panel/panel-tab';

/** Inputs of `ChatWindow`: one window for page, phone, embedded tabs, share page and case preview. */
export interface ChatWindowProps {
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
  onSharingActionsReady?: (actions: { openProspects(): void } | null) => void;
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
  onCasePreviewReuse?: () => void;
  embeddedInSidebar?: boolean;
  onBlockedSidebarAction?: (action: ChatCardSidebarBlockedAction) => void;
  composerPlaceholder?: string;
  agentEmptyStateText?: string;
  hideComposerQuickActions?: boolean;
  showKbSetupBanner?: boolean;
  renderMessageExtra?: (message: ChatMessage, info: { isLatestAssistant: boolean }) => React.ReactNode;
  showBatchActions?: boolean;
}
