import type { Change } from '@/platform/change';
import { createStoreContext } from '@/platform/store-context';
import type { ChatId, ChatMessage, ComposerQuote, FileReference, MessageId } from './types';
import type { SSEStreamState, StreamStartOptions } from './stream-state';

/** A request of another screen for the chat window to put something into the composer; consumed once. */
export interface ComposerIntent {
  quotes?: ComposerQuote[];
  presetChatInput?: string;
  presetFileReferences?: FileReference[];
  presetImages?: File[];
  autoSend?: boolean;
  reuseCurrentConversation?: boolean;
  targetConversationId?: ChatId;
  forceNewChat?: boolean;
  agentId?: number;
  agentName?: string;
}
/** What the composer does after the chat window has switched chats; consumed once. */
export interface ComposerExtras {
  presetImages?: File[];
  autoSend?: boolean;
  prompt?: string;
  /** What the prompt is about, when it is sent at once: nothing that waits in the composer goes along. */
  about?: ComposerQuote[];
  expectedConversationId?: ChatId;
}
interface ChatCacheStats {
  memoryChats: number;
  memoryMessages: number;
  storageChatKeys: number;
  memoryBytes: number;
  storageBytes: number;
}
type Remove = () => void;

/** The chat store. Its operations stay the same for the whole run; only the members of the first block change. */
export interface ChatContextValue {
  inputFocused: boolean;
  reportPreviewVisable: boolean;
  reportPreviewMid: MessageId | null;
  composerQuotes: ComposerQuote[];
  composerIntentVersion: number;
  composerExtrasVersion: number;

  setInputFocused(focused: boolean): void;
  setReportPreviewVisable(visible: boolean): void;
  setReportPreviewMid(mid: MessageId | null): void;
  setComposerQuotes(quotes: Change<ComposerQuote[]>): void;
  enqueueComposerIntent(intent: ComposerIntent): void;
  peekPendingComposerIntent(): ComposerIntent | null;
  consumePendingComposerIntent(): ComposerIntent | null;
  applyComposerExtras(extras: ComposerExtras): void;
  peekPendingComposerExtras(): ComposerExtras | null;
  consumePendingComposerExtras(): ComposerExtras | null;
  clearComposerDraft(): void;

  /** From memory, then storage, then the service; a cached answer is checked with the service afterwards. */
  getMessages(chatId: ChatId, useCache?: boolean, groupId?: number | null): Promise<ChatMessage[]>;
  setMessages(chatId: ChatId, messages: Change<ChatMessage[]>): void;
  getMessagesFromMemory(chatId: ChatId): ChatMessage[];
  subscribe(chatId: ChatId, listener: (messages: ChatMessage[]) => void): Remove;
  getMessage(chatId: ChatId, messageId: MessageId): ChatMessage | undefined;
  /** Heard only when this one message has changed. */
  subscribeToMessage(chatId: ChatId, messageId: MessageId, listener: () => void): Remove;
  refreshMessagesFromServer(
    chatId: ChatId,
    options?: { preferServerOnRecovery?: boolean },
  ): Promise<ChatMessage[]>;
  saveToStorage(chatId: ChatId): void;
  clearCache(chatId: ChatId): Promise<void>;
  clearAllCache(): Promise<void>;
  getCacheStats(): Promise<ChatCacheStats>;

  startSSEStream(options: StreamStartOptions): void;
  /** Sends a message marked as failed again; false when it could not be, or the service has it already. */
  resendMessage(chatId: ChatId, messageId: MessageId): Promise<boolean>;
  stopSSEStream(chatId: ChatId): void;
  /** True when the service stopped the answer; a failed stop leaves it running. */
  stopChatGeneration(chatId: ChatId): Promise<boolean>;
  getSSEStreamState(chatId: ChatId): SSEStreamState;
  subscribeSSEState(chatId: ChatId, listener: (state: SSEStreamState) => void): Remove;
  recoverChatStream(chatId: ChatId, options?: { syncOnly?: boolean }): Promise<void>;
  setWatchedChatForStreamRecovery(chatId: ChatId | null): void;
  getEventId(chatId: ChatId, messageId?: MessageId): string | undefined;
  setEventId(chatId: ChatId, eventId: string, messageId?: MessageId): void;
  getEventSource(chatId: ChatId): unknown;
  setEventSource(chatId: ChatId, source: unknown): void;
  isStreamingActive(chatId: ChatId): boolean;
  setStreamingActive(chatId: ChatId, active: boolean): void;
}

export const ChatContext = createStoreContext<ChatContextValue>(
  'useChatContext must be used within a ChatProvider',
);
export const useChatContext = ChatContext.useContext;
