import { createContext, useContext } from 'react';
import type { ChatMessage, ChatMessageType, ComposerInterrupt, MessageId } from '@/conversation/types';

/** State shared by all message rows of one window, so that rows need not read the stores. */
export interface ChatView {
  chatId: number;
  /** "sharing": a read-only shared chat; it loads and stores nothing. */
  mode: 'normal' | 'sharing';
  /** True while rendering a shared image: everything expanded, no controls. */
  exportMode: boolean;
  /** False for the read-only chat of a colleague; true if the owner is unknown. */
  ownChat: boolean;
  /** Initial of the colleague, shown beside their questions. */
  ownerInitial: string;
  composerInterrupt: ComposerInterrupt | null;
  /** The first-use tour explains no results of embedded and shared chats. */
  disableWalkit: boolean;
  /** Options of the screen that shows the window. */
  showBatchActions: boolean;
  renderMessageExtra?: (message: ChatMessage, info: { isLatestAssistant: boolean }) => React.ReactNode;
  /** Updates the window's messages; undefined if they are read-only. */
  onSetMessages?: (update: (messages: ChatMessage[]) => ChatMessage[]) => void;
  /** Returns the answer to a question, or the question of an answer. */
  findPartner(id: MessageId, type: ChatMessageType): ChatMessage | null;
  scrollToNewest(): void;
  /** Called by result cards of a shared chat on phones. */
  onOpenSharingProspects?: () => void;
  onOpenSharingCompanyDetail?: (companyId: number) => void;
}

/** For tests, which render messages and text box without a window. */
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

/** Props of one row in the message list. The message record changes exactly when the row must render. */
export interface MessageRowProps {
  message: ChatMessage;
  isLast: boolean;
  /** True only for the newest row, so that streamed text renders a single row. */
  isGenerating: boolean;
  /** True for the newest answer, also if a question follows it; next steps are only shown there. */
  isLatestAssistant: boolean;
}
