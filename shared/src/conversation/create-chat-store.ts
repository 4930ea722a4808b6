import { createStore, type StoreApi } from 'zustand/vanilla';
import { applyChange } from '@/platform/change';
import type { ChatContextValue, ComposerExtras, ComposerIntent } from './chat-context';
import type { ChatSession } from './chat-session';
import { mergeComposerQuotes } from './merge-composer-quotes';
import { isUnsent } from './messages/unsent-messages';
import { loadConnectionModule } from './stream/chat-streams';

/**
 * A prompt that waited longer for the composer is not sent automatically: the user has probably left the chat, and
 * sending may cost points.
 */
const AUTO_SEND_TIMEOUT_MS = 60_000;

/** Creates the store through which screens use a chat session, with the shared state of the composer. */
export function createChatStore(session: ChatSession): StoreApi<ChatContextValue> {
  const { messages, loader, stored, streams, states, recovery, eventIds } = session;
  /** The chats that callers have marked with `setStreamingActive`; the session does not use them. */
  const activeStreams = new Set<string>();
  let intent: ComposerIntent | null = null;
  let enqueuedAt = 0;
  let extras: ComposerExtras | null = null;

  return createStore<ChatContextValue>((set, get) => ({
    inputFocused: false,
    reportPreviewVisable: false,
    reportPreviewMid: null,
    reportToReveal: null,
    composerQuotes: [],
    composerIntentVersion: 0,
    composerExtrasVersion: 0,

    setInputFocused: (inputFocused) => set({ inputFocused }),
    setReportPreviewVisable: (reportPreviewVisable) => set({ reportPreviewVisable }),
    setReportPreviewMid: (reportPreviewMid) => set({ reportPreviewMid }),
    setComposerQuotes: (quotes) => set({ composerQuotes: applyChange(quotes, get().composerQuotes) }),

    enqueueComposerIntent(next) {
      // Replaces an intent that is still pending, but keeps its quotes.
      intent = { ...next, quotes: mergeComposerQuotes(intent?.quotes ?? [], next.quotes ?? []) };
      enqueuedAt = Date.now();
      set({ composerIntentVersion: get().composerIntentVersion + 1 });
    },
    peekPendingComposerIntent() {
      // After the timeout, the text is only put into the composer.
      if (intent?.autoSend && Date.now() - enqueuedAt > AUTO_SEND_TIMEOUT_MS)
        intent = { ...intent, autoSend: false };
      return intent;
    },
    consumePendingComposerIntent() {
      const pending = get().peekPendingComposerIntent();
      intent = null;
      return pending;
    },
    applyComposerExtras(next) {
      extras = next;
      set({ composerExtrasVersion: get().composerExtrasVersion + 1 });
    },
    peekPendingComposerExtras: () => extras,
    consumePendingComposerExtras() {
      const pending = extras;
      extras = null;
      return pending;
    },
    clearComposerDraft() {
      intent = null;
      extras = null;
      set({ composerQuotes: [] });
    },

    getMessages: (chatId, _useCache, groupId) => loader.get(chatId, groupId),
    setMessages: (chatId, change) => void messages.write(chatId, applyChange(change, messages.read(chatId))),
    getMessagesFromMemory: messages.read,
    subscribe: (chatId, listener) => messages.subscribeToChat(chatId, listener),
    getMessage: (chatId, id) => messages.find(chatId, id),
    subscribeToMessage: (chatId, id, listener) => messages.subscribeToMessage(chatId, id, listener),
    refreshMessagesFromServer: (chatId, { preferServerOnRecovery = false } = {}) =>
      loader.refresh(chatId, { hasTurnEnded: preferServerOnRecovery }),
    saveToStorage: (chatId) => session.saveLater(chatId),
    async clearCache(chatId) {
      session.clearMessages(chatId);
      await stored.removeMessagesFromStorage(chatId);
    },
    async clearAllCache() {
      // Unsent messages exist only here. Without a session, their account has just been deleted.
      const isSignedIn = session.account !== null;
      for (const [chatId, list] of messages.chats()) {
        const isVisible = session.poll.isWatched(chatId);
        if (!isSignedIn || !(isVisible || list.some(isUnsent))) session.clearMessages(chatId);
      }
      await (isSignedIn ? stored.removeSent() : stored.removeAll());
    },
    getCacheStats: async () => (await import('./messages/cache-stats')).readCacheStats(messages),

    startSSEStream: (options) => void streams.startGlobalSSEStream(options),
    resendMessage: (chatId, messageId) => session.resend(chatId, messageId),
    abandonUnsent: () => streams.abandonUnsent(),
    stopSSEStream: (chatId) => streams.stopGlobalSSEStream(chatId),
    stopChatGeneration: (chatId) =>
      loadConnectionModule().then(
        ({ stopAnswer }) => stopAnswer(session, chatId),
        () => false,
      ),
    getSSEStreamState: states.getSSEState,
    subscribeSSEState: states.subscribe,
    recoverChatStream: (chatId, options) => recovery.recoverChatStream(chatId, options),
    setWatchedChatForStreamRecovery: (chatId) => session.poll.watch(chatId),
    getEventId: eventIds.resolveStoredEventId,
    setEventId: (chatId, eventId, messageId) => eventIds.storeEventId(chatId, eventId, messageId),
    getEventSource: (chatId) => streams.connection(chatId) ?? null,
    // Only the session opens streams; callers can only close one.
    setEventSource(chatId, source) {
      if (source === null) streams.close(chatId);
    },
    isStreamingActive: (chatId) => activeStreams.has(String(chatId)),
    setStreamingActive(chatId, active) {
      if (active) activeStreams.add(String(chatId));
      else activeStreams.delete(String(chatId));
    },
  }));
}
