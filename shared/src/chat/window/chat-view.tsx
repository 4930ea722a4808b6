import { createContext, useContext } from 'react';
import type { ChatMessage, ChatMessageType, ComposerInterrupt, MessageId } from '@/conversation/types';

/** What every message row of one window shares; rows read it here instead of asking the stores. */
export interface ChatView {
  chatId: number;
  /** "sharing" shows a shared group read-only: it loads, subscribes and writes nothing. */
  mode: 'normal' | 'sharing';
  /** Drawing for a share image: everything open, no controls. */
  exportMode: boolean;
  /** False for a colleague's chat seen inside an organisation: read-only. Unknown counts as own. */
  ownChat: boolean;
  /** Stands beside the questions of a colleague's chat. */
  ownerInitial: string;
  composerInterrupt: ComposerInterrupt | null;
  /** Embedders may switch parts off or add some. */
  disableWalkit: boolean;
  showBatchActions: boolean;
  renderMessageExtra?: (message: ChatMessage, info: { isLatestAssistant: boolean }) => React.ReactNode;
  /** Changes the window's messages; absent where they are read-only. */
  onSetMessages?: (update: (messages: ChatMessage[]) => ChatMessage[]) => void;
  /** The message deleted together with this one: its question or its answer. */
  findPartner(id: MessageId, type: ChatMessageType): ChatMessage | null;
  scrollToNewest(): void;
  /** What card presses do in a shared chat on a phone layout. */
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
}

const OUTSIDE_ANY_WINDOW: ChatView = {
  chatId: 0,
  mode: 'normal',
  exportMode: true,
  ownChat: true,
  ownerInitial: '',
  composerInterrupt: null,
  disableWalkit: true,
  showBatchActions: false,
  findPartner: () => null,
  scrollToNewest: () => {},
};

export const ChatViewContext = createContext<ChatView>(OUTSIDE_ANY_WINDOW);
export const useChatView = (): ChatView => useContext(ChatViewContext);

/** One row of the message list. The record's identity changes exactly when the row must redraw. */
export interface MessageRowProps {
  message: ChatMessage;
  isLast: boolean;
  /** Given to the newest row only; false everywhere else, so that a flush redraws one row. */
  isGenerating: boolean;
  /** The newest answer of the chat, also when a question stands behind it; follow-ups show only there. */
  isLatestAssistant?: boolean;
}
