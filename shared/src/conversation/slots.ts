import type { ReactNode } from 'react';
import type { ChatConversation } from '@/navigation/types';
import { defineSlot } from '@/platform/slots';
import type { BlockedActionCopy } from './blocked-actions';
import type { ChatMessage } from './types';

export interface EmbeddedChatProps {
  /**
   * The chat to open. The id is enough; the other fields are used until the service returns them. Default is
   * the selected chat, for screens that have just created one.
   */
  chat?: ChatConversation;
  /**
   * Whether the chat's job is running, even without an answer being written: the composer then shows a stop
   * button.
   */
  busy?: boolean;
  /** Shown until this chat is selected. */
  openingText?: string;
  /** Overrides the messages for cards that cannot open here. */
  blockedActionCopy?: Partial<BlockedActionCopy>;
  composerPlaceholder?: string;
  /** Shown in an agent's chat before the first message. */
  agentEmptyStateText?: string;
  hideComposerQuickActions?: boolean;
  /** Shows buttons for next steps with the companies of the latest answer. */
  showBatchActions?: boolean;
  renderMessageExtra?: (message: ChatMessage, info: { isLatestAssistant: boolean }) => ReactNode;
}
/**
 * A chat embedded in another screen, without header and panel. It becomes the selected chat, so there can
 * only be one at a time; drafts of other chats are kept.
 */
export const EmbeddedChat = defineSlot<EmbeddedChatProps>('embedded chat', { size: 'fills' });
