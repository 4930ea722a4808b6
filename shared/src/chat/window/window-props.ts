import type { ChatConversation } from '@/navigation/types';
import type { EmbeddedChatProps } from '@/conversation/slots';
import type { ChatCardSidebarBlockedAction } from '@/conversation/blocked-actions';

/**
 * Where a window stands, which decides what surrounds its messages: the chat's own page, also on phones; beside other things; the
 * page behind a link; a finished case over an empty chat.
 */
export type WindowPlace = 'page' | 'embedded' | 'shared' | 'case';

/** These show what somebody has shared, and nothing can be written there. */
export const isSharedPlace = (place: WindowPlace): boolean => place === 'shared' || place === 'case';

/** Inputs of `ChatWindow`, the one window for all of these. */
export interface ChatWindowProps extends Pick<
  EmbeddedChatProps,
  | 'composerPlaceholder'
  | 'agentEmptyStateText'
  | 'hideComposerQuickActions'
  | 'renderMessageExtra'
  | 'showBatchActions'
> {
  place?: WindowPlace;
  isPhone?: boolean;
  /** Work goes on for this chat, also where no answer is being written. */
  isSending?: boolean;
  /** What has been shared; elsewhere the selected chat is shown. */
  sharedChat?: ChatConversation;
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
  onCasePreviewReuse?: () => void;
  onBlockedSidebarAction?: (action: ChatCardSidebarBlockedAction) => void;
}
