import type { ChatConversation } from '@/navigation/types';
import type { EmbeddedChatProps } from '@/conversation/slots';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';

/**
 * Props of `ChatWindow`, which is used for the chat page, phones, embedded tabs, shared chats and example
 * previews.
 */
export interface ChatWindowProps extends Pick<
  EmbeddedChatProps,
  | 'busy'
  | 'composerPlaceholder'
  | 'agentEmptyStateText'
  | 'hideComposerQuickActions'
  | 'renderMessageExtra'
  | 'showBatchActions'
> {
  isPhone: boolean;
  /** "sharing": a shared chat or an example, which is read-only. */
  mode?: 'normal' | 'sharing';
  /** The shared chat. Otherwise the window shows the chat that is selected in the list. */
  selectedConvo?: ChatConversation;
  hideHeader?: boolean;
  /** Shows the header of an example ("case"). */
  casePreviewDesktopHeader?: boolean;
  /** Set for an example ("case"): a button over it puts its question into the text box. */
  onCasePreviewReuse?: () => void;
  /** On phones, the companies of an example open over it. */
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
  /** The window is embedded in another screen, without header and panel. */
  embeddedInSidebar?: boolean;
  /** Called when the user opens a result that an embedded window cannot show. */
  onBlockedSidebarAction?: (action: ChatCardSidebarBlockedAction) => void;
  showKbSetupBanner?: boolean;
  /** Replaces the panel's settings of an agent on phones. No screen of this client sets it. */
  mobileOnOpenAgentConfig?: () => void;
}
