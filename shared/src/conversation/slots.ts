import type { ReactNode } from 'react';
import type { ChatConversation } from '@/navigation/types';
import { defineSlot } from '@/platform/slots';
import type { BlockedActionCopy } from './blocked-actions';
import type { ChatMessage } from './types';

export interface EmbeddedChatProps {
  /**
   * The chat to open. Its id is enough; the rest stands in while the service cannot tell it. Without a chat the one that
   * is selected is shown, for screens that have just begun a new one.
   */
  chat?: ChatConversation;
  /** Its work goes on, also where no answer is being written: the composer offers to stop it. */
  busy?: boolean;
  /** Stands there while another chat is still the selected one. */
  openingText?: string;
  /** What a press on a card says that cannot open here, where it is not the usual. */
  blockedActionCopy?: Partial<BlockedActionCopy>;
  composerPlaceholder?: string;
  /** What an agent's chat says before the first message. */
  agentEmptyStateText?: string;
  hideComposerQuickActions?: boolean;
  /** Next steps with the companies that the newest answer has found. */
  showBatchActions?: boolean;
  renderMessageExtra?: (message: ChatMessage, info: { isLatestAssistant: boolean }) => ReactNode;
}
/**
 * A conversation beside other things: the whole chat without header and panel. It becomes the selected chat, so there
 * is one at a time; text that was being written in another chat waits there.
 */
export const EmbeddedChat = defineSlot<EmbeddedChatProps>(
  'a conversation beside other things',
  undefined,
  'fills',
);
