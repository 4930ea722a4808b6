import { createStore, type StoreApi } from 'zustand/vanilla';
import { apiCall } from '@/core/http';
import { changed } from '@/platform/change';
import type { ChatContextValue, ComposerExtras, ComposerIntent } from './chat-context';
import type { ChatSession } from './chat-session';
import { mergeComposerQuotes } from './merge-composer-quotes';

/** A question reaches the service within this time, or the service is slow to say so. */
const ARRIVAL_WAIT_MS = 300;

/** What screens may do with a chat session, and the little that they share around the composer. */
export function createChatStore(session: ChatSession): StoreApi<ChatContextValue> {
  const { messages, reads, stored, streams, states, recovery, eventIds } = session;
  const marked = new Set<string>();
  let intent: ComposerIntent | null = null;
  let extras: ComposerExtras | null = null;

  return createStore<ChatContextValue>((set, get) => ({
    inputFocused: false,
    reportPreviewVisable: false,
    reportPreviewMid: null,
    composerQuotes: [],
    composerIntentVersion: 0,
    composerExtrasVersion: 0,

    setInputFocused: (inputFocused) => set({ inputFocused }),
    setReportPreviewVisable: (reportPreviewVisable) => set({ reportPreviewVisable }),
    setReportPreviewMid: (reportPreviewMid) => set({ reportPreviewMid }),
    setComposerQuotes: (quotes) => set({ composerQuotes: changed(quotes, get().composerQuotes) }),

    enqueueComposerIntent(next) {
      // What waits in the composer stays with its own chat.
      intent = { ...next, quotes: mergeComposerQuotes(intent?.quotes ?? [], next.quotes ?? []) };
      set({ composerIntentVersion: get().composerIntentVersion + 1 });
    },
    peekPendingComposerIntent: () => intent,
    consumePendingComposerIntent() {
      const pending = intent;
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

    getMessages: (chatId, _useCache, groupId) => reads.get(chatId, groupId),
    setMessages: (chatId, change) => void messages.write(chatId, changed(change, messages.read(chatId))),
    getMessagesFromMemory: messages.read,
    subscribe: (chatId, listener) => messages.subscribe(chatId, listener),
    getMessage: (chatId, id) => messages.find(chatId, id),
    subscribeToMessage: (chatId, id, listener) => messages.subscribeToMessage(chatId, id, listener),
    refreshMessagesFromServer: (chatId, { preferServerOnRecovery = false } = {}) =>
      reads.refresh(chatId, { turnOver: preferServerOnRecovery }),
    saveToStorage: (chatId) => session.saveLater(chatId),
    async clearCache(chatId) {
      session.forgetMessages(chatId);
      await stored.remove(chatId);
    },
    async clearAllCache() {
      for (const [chatId] of messages.chats()) session.forgetMessages(chatId);
      await stored.removeAll();
    },
    async getCacheStats() {
      const lists = messages.chats().map(([, list]) => list);
      const { count, bytes } = await stored.measure();
      return {
        memoryChats: lists.length,
        memoryMessages: lists.reduce((sum, list) => sum + list.length, 0),
        memoryBytes: lists.reduce((sum, list) => sum + 2 * JSON.stringify(list).length, 0),
        storageChatKeys: count,
        storageBytes: bytes,
      };
    },

    startSSEStream: (options) => void streams.start(options),
    resendMessage: (chatId, messageId) => session.resend(chatId, messageId),
    stopSSEStream: (chatId) => streams.stop(chatId),
    async stopChatGeneration(chatId) {
      // The wish to stop a question must not overtake it: the service would answer all the same.
      await Promise.race([streams.arrival(chatId), new Promise((done) => setTimeout(done, ARRIVAL_WAIT_MS))]);
      const { data, error } = await apiCall<{ data?: { stopped?: boolean } }>(`/chats/${chatId}/stop`, {
        method: 'POST',
      });
      // The answer still runs, and still reads as running.
      if (error !== undefined) return false;
      // Usually the stream brings the end; without one, or with nothing to stop, the stored messages tell it.
      if (!data?.data?.stopped || !streams.isOpen(chatId)) void recovery.recover(chatId);
      return data?.data?.stopped === true;
    },
    getSSEStreamState: states.get,
    subscribeSSEState: states.subscribe,
    async recoverChatStream(chatId, options) {
      await recovery.recover(chatId, options);
    },
    setWatchedChatForStreamRecovery: (chatId) => session.poll.watch(chatId),
    getEventId: (chatId, messageId) => eventIds.resolve(chatId, messageId),
    setEventId: (chatId, eventId, messageId) => eventIds.store(chatId, eventId, messageId),
    getEventSource: (chatId) => streams.connection(chatId) ?? null,
    // Only the session opens streams; a caller can end one.
    setEventSource(chatId, source) {
      if (source === null) streams.release(chatId);
    },
    isStreamingActive: (chatId) => marked.has(String(chatId)),
    setStreamingActive(chatId, active) {
      if (active) marked.add(String(chatId));
      else marked.delete(String(chatId));
    },
  }));
}
