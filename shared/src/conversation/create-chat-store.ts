import { createStore, type StoreApi } from 'zustand/vanilla';
import { apiCall } from '@/core/http';
import { READ_LIMIT } from '@/core/time-limits';
import { changed } from '@/platform/change';
import type { ChatContextValue, ComposerExtras, ComposerIntent } from './chat-context';
import type { ChatSession } from './chat-session';
import { mergeComposerQuotes } from './merge-composer-quotes';
import { isUnsent } from './messages/unsent-messages';

/** A question reaches the service within this time, or the service is slow to say so. */
const ARRIVAL_WAIT_MS = 300;
/** On a slow line it takes longer; nobody waits for it beyond this. */
const LATE_ARRIVAL_MS = 10_000;
/** The stream of a stopped answer has ended by then, or its line is dead. */
const END_WAIT_MS = 3500;
/** A question that no window has taken by then was meant for one that has been left; sending it may cost points. */
const SEND_WITHIN_MS = 60_000;

const within = (milliseconds: number, work: Promise<void>): Promise<boolean> =>
  Promise.race([
    work.then(() => true),
    new Promise<boolean>((done) => setTimeout(() => done(false), milliseconds)),
  ]);

/** What screens may do with a chat session, and the little that they share around the composer. */
export function createChatStore(session: ChatSession): StoreApi<ChatContextValue> {
  const { messages, reads, stored, streams, states, recovery, eventIds } = session;
  const marked = new Set<string>();
  let intent: ComposerIntent | null = null;
  let askedAt = 0;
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
      askedAt = Date.now();
      set({ composerIntentVersion: get().composerIntentVersion + 1 });
    },
    peekPendingComposerIntent() {
      // Its words wait in the text box instead.
      if (intent?.autoSend && Date.now() - askedAt > SEND_WITHIN_MS) intent = { ...intent, autoSend: false };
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

    getMessages: (chatId, _useCache, groupId) => reads.get(chatId, groupId),
    setMessages: (chatId, change) => void messages.write(chatId, changed(change, messages.read(chatId))),
    getMessagesFromMemory: messages.read,
    subscribe: (chatId, listener) => messages.subscribeToChat(chatId, listener),
    getMessage: (chatId, id) => messages.find(chatId, id),
    subscribeToMessage: (chatId, id, listener) => messages.subscribeToMessage(chatId, id, listener),
    refreshMessagesFromServer: (chatId, { preferServerOnRecovery = false } = {}) =>
      reads.refresh(chatId, { turnOver: preferServerOnRecovery }),
    saveToStorage: (chatId) => session.saveLater(chatId),
    async clearCache(chatId) {
      session.forgetMessages(chatId);
      await stored.removeMessagesFromStorage(chatId);
    },
    async clearAllCache() {
      // A message that could not be sent exists nowhere else. Nobody can send it any more after a sign-out.
      const keepsUnsent = session.account !== null;
      for (const [chatId, list] of messages.chats())
        if (!(keepsUnsent && list.some(isUnsent))) session.forgetMessages(chatId);
      await (keepsUnsent ? stored.removeSent() : stored.removeAll());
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

    startSSEStream: (options) => void streams.startGlobalSSEStream(options),
    resendMessage: (chatId, messageId) => session.resend(chatId, messageId),
    stopSSEStream: (chatId) => streams.stopGlobalSSEStream(chatId),
    async stopChatGeneration(chatId) {
      const ask = async () => {
        const request = { method: 'POST', timeLimit: READ_LIMIT };
        const { data, error } = await apiCall<{ data?: { stopped?: boolean } }>(
          `/chats/${chatId}/stop`,
          request,
        );
        return error === undefined ? data?.data?.stopped === true : null;
      };
      // The wish to stop a question must not overtake it: the service would answer all the same.
      const askInTime = async () => {
        const arrival = streams.arrival(chatId);
        const hasArrived = await within(ARRIVAL_WAIT_MS, arrival);
        const stopped = await ask();
        return stopped === false && !hasArrived && (await within(LATE_ARRIVAL_MS, arrival)) ? ask() : stopped;
      };
      const asked = askInTime();
      streams.stops.set(String(chatId), asked);
      const stopped = await asked;
      // The answer still runs, and still reads as running.
      if (stopped === null) return false;
      // Usually the stream brings the end; without one the stored messages tell it.
      const connection = streams.connection(chatId);
      if (stopped && connection) setTimeout(() => void connection.look(), END_WAIT_MS);
      else {
        await connection?.look();
        if (!streams.isOpen(chatId)) await recovery.recoverChatStream(chatId);
      }
      return stopped;
    },
    getSSEStreamState: states.getSSEState,
    subscribeSSEState: states.subscribe,
    recoverChatStream: (chatId, options) => recovery.recoverChatStream(chatId, options),
    setWatchedChatForStreamRecovery: (chatId) => session.poll.watch(chatId),
    getEventId: (chatId, messageId) => eventIds.resolveStoredEventId(chatId, messageId),
    setEventId: (chatId, eventId, messageId) => eventIds.storeEventId(chatId, eventId, messageId),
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
