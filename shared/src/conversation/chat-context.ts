import type { Change } from '@/platform/change';
import { createStoreContext } from '@/platform/store-context';
import type { ChatId, ChatMessage, ComposerQuote, FileReference, MessageId } from './types';
import type { SSEStreamState, StreamStartOptions } from './stream-state';

/**
 * A request to put content into the composer, mostly of another screen. The chat window consumes it once: it opens the chat and
 * fills the composer. What the composer must upload or send follows as `ComposerExtras`.
 */
export interface ComposerIntent {
  quotes?: ComposerQuote[];
  presetChatInput?: string;
  presetFileReferences?: FileReference[];
  presetImages?: File[];
  autoSend?: boolean;
  /** Uses the target chat, or without one the open chat. Overrides `forceNewChat` and `agentId`. */
  reuseCurrentConversation?: boolean;
  targetConversationId?: ChatId;
  forceNewChat?: boolean;
  agentId?: number;
  agentName?: string;
}
/** The pictures to upload and the prompt to send for a `ComposerIntent`. The composer consumes it once. */
export interface ComposerExtras {
  presetImages?: File[];
  autoSend?: boolean;
  prompt?: string;
  /** The quotes of a prompt that is sent at once; quotes already in the composer are not sent with it. */
  promptQuotes?: ComposerQuote[];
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

/** The chat store. Only its first properties, up to the first function, change. */
export interface ChatContextValue {
  inputFocused: boolean;
  reportPreviewVisable: boolean;
  /** The message whose report is open. */
  reportPreviewMid: MessageId | null;
  /** The report whose answer the message list scrolls to once it has it; then null again. */
  reportToReveal: string | null;
  composerQuotes: ComposerQuote[];
  /** Count the intents and extras; a new number tells their consumers to fetch the pending one. */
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

  /**
   * Reads messages from memory, else from storage, else from the service. Cached messages are then compared
   * with the service. `useCache` has no effect. With a `groupId`, returns the messages of that favourite.
   */
  getMessages(chatId: ChatId, useCache?: boolean, groupId?: number | null): Promise<ChatMessage[]>;
  setMessages(chatId: ChatId, messages: Change<ChatMessage[]>): void;
  getMessagesFromMemory(chatId: ChatId): ChatMessage[];
  subscribe(chatId: ChatId, listener: (messages: ChatMessage[]) => void): Remove;
  getMessage(chatId: ChatId, messageId: MessageId): ChatMessage | undefined;
  /** Calls the listener only when this message has changed. */
  subscribeToMessage(chatId: ChatId, messageId: MessageId, listener: () => void): Remove;
  /** Set `preferServerOnRecovery` if no answer is streaming any more, so that the service's text may replace the local one. */
  refreshMessagesFromServer(
    chatId: ChatId,
    options?: { preferServerOnRecovery?: boolean },
  ): Promise<ChatMessage[]>;
  saveToStorage(chatId: ChatId): void;
  clearCache(chatId: ChatId): Promise<void>;
  clearAllCache(): Promise<void>;
  getCacheStats(): Promise<ChatCacheStats>;

  startSSEStream(options: StreamStartOptions): void;
  /** Sends a failed message again. Returns false if that was impossible or the service already has it. */
  resendMessage(chatId: ChatId, messageId: MessageId): Promise<boolean>;
  /** Marks the messages that are not under way yet as failed, so that they return to the composer. */
  abandonUnsent(): void;
  /** Returns true if the service stopped the answer. If the request fails, the answer continues. */
  stopChatGeneration(chatId: ChatId): Promise<boolean>;
  getSSEStreamState(chatId: ChatId): SSEStreamState;
  subscribeSSEState(chatId: ChatId, listener: (state: SSEStreamState) => void): Remove;
  /** Sets the visible chat, where answers started on other devices are detected. */
  setWatchedChatForStreamRecovery(chatId: ChatId | null): void;

  // No screen uses the following.
  /** Closes the stream here; the service continues the answer. */
  stopSSEStream(chatId: ChatId): void;
  /** Resumes an interrupted answer. With `syncOnly` it only reads the stored messages. */
  recoverChatStream(chatId: ChatId, options?: { syncOnly?: boolean }): Promise<void>;
  /** The last event received from the stream; it continues after that one. */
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
