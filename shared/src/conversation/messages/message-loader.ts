import { LATE_MS } from '@/core/http/lost-response';
import type { ChatId, ChatMessage, MessageId } from '../types';
import { isSavedChat, stampMessagesWithChatId } from './chat-id';
import { findLastMessage, isRunning } from './find-message';
import { whenIdle } from './idle';
import { mergeServerDataWithMemory } from './merge-three-ways';
import type { ChatMessageCache } from './message-cache';
import { loadMessagesFromServer } from './read-pages';
import type { StoredMessages } from './stored-messages';
import { findStoredCopies, isUnsent } from './unsent-messages';

const MAX_CHECK_DELAY_MS = 2000;
const CHECK_DELAY_MS = 500;
/** After this time, the answer stored by the service counts as complete. */
const STORED_ANSWER_TIMEOUT_MS = 60_000;

/** What the loader must know about running answers. */
interface RunningAnswers {
  /** Whether the answer is still streaming. `hasTurnEnded` is set if the caller knows that the turn has ended. */
  isRunning(chatId: ChatId, messageId: string, hasTurnEnded: boolean): boolean;
  /** Whether this message is still being sent. */
  isBeingSent(chatId: ChatId, message: ChatMessage): boolean;
}
interface ReadOptions {
  /** Reads only the last page; at the end of a turn, earlier pages have not changed. */
  onlyLastPage?: boolean;
  hasTurnEnded?: boolean;
}

/** Loads a chat's messages into memory, first from the device, then from the service. */
export class MessageLoader {
  readonly #loads = new Map<string, Promise<ChatMessage[]>>();
  /** By chat, the id of the message before its last page: the cursor with which this page can be read again. */
  readonly #lastPageCursors = new Map<string, string | number | undefined>();
  /** Chats that were loaded from the device or the service; the others contain only streamed messages. */
  readonly #loaded = new Set<string>();
  /** By chat, a finished answer that the service has not completely stored yet. */
  readonly #awaitedAnswers = new Map<string, { id: string; since: number }>();
  /** When unclaimed messages were first seen; not by the device's clock, which may be changed. */
  readonly #unclaimed = new Map<MessageId, number>();
  /** Chats whose last read failed or was incomplete. */
  readonly #outdated = new Set<string>();
  /** Increases when the user changes; responses for an earlier user are ignored. */
  #userGeneration = 0;

  constructor(
    private readonly cache: ChatMessageCache,
    private readonly stored: StoredMessages,
    private readonly answers: RunningAnswers,
  ) {}

  /**
   * Returns the messages in memory or on the device, and checks them with the service in the background. If
   * there are none, waits for the service.
   */
  async get(chatId: ChatId, groupId?: number | null): Promise<ChatMessage[]> {
    if (groupId) {
      return stampMessagesWithChatId((await loadMessagesFromServer(chatId, { groupId })).messages, chatId);
    }
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    const key = String(chatId);
    await this.loadFromDevice(chatId);
    const cached = this.cache.read(chatId);
    if (!cached.length) return this.#load(chatId);
    if (this.#loaded.has(key) && !cached.every(isUnsent))
      whenIdle(() => this.#check(chatId), { timeoutMs: MAX_CHECK_DELAY_MS, fallbackDelayMs: CHECK_DELAY_MS });
    else this.#check(chatId);
    return cached;
  }

  /** Reads the messages from the service. */
  async refresh(chatId: ChatId, options: ReadOptions = {}): Promise<ChatMessage[]> {
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    try {
      return await this.#read(chatId, options);
    } catch (error) {
      console.error('Failed to refresh messages from server:', error);
      throw error;
    }
  }

  /** Like `refresh`, for callers that continue after a failure. Returns whether the messages were read. */
  tryRefresh = (chatId: ChatId, options?: ReadOptions): Promise<boolean> =>
    this.refresh(chatId, options).then(
      () => true,
      () => false,
    );

  /** Keeps the local text of a finished answer until the service has stored all of it. */
  awaitStoredAnswer(chatId: ChatId, messageId: MessageId): void {
    this.#awaitedAnswers.set(String(chatId), { id: String(messageId), since: Date.now() });
  }
  isAwaitingStoredAnswer = (chatId: ChatId): boolean => this.#awaitedAnswers.has(String(chatId));
  /** Accepts the service's copy, even if it is shorter. */
  stopAwaitingStoredAnswer(chatId: ChatId): void {
    this.#awaitedAnswers.delete(String(chatId));
  }

  isOutdated = (chatId: ChatId): boolean => this.#outdated.has(String(chatId));
  /** Whether the chat was read from the service since the page was opened, and completely the last time. */
  isCurrent = (chatId: ChatId): boolean =>
    this.#lastPageCursors.has(String(chatId)) && !this.isOutdated(chatId);

  resetChat(chatId: ChatId): void {
    this.#loaded.delete(String(chatId));
    this.#lastPageCursors.delete(String(chatId));
  }

  reset(): void {
    this.#userGeneration += 1;
    this.#loads.clear();
    this.#awaitedAnswers.clear();
    this.#outdated.clear();
    this.#loaded.clear();
    this.#lastPageCursors.clear();
  }

  /** Loads the device's copy into memory, unless the chat has been loaded already. */
  async loadFromDevice(chatId: ChatId): Promise<void> {
    if (this.#loaded.has(String(chatId))) return;
    const generation = this.#userGeneration;
    const stored = await this.stored.getMessagesFromStorageAsync(chatId);
    if (!stored?.length || generation !== this.#userGeneration || this.#loaded.has(String(chatId))) return;
    this.#loaded.add(String(chatId));
    const current = this.cache.read(chatId);
    // Messages stored as unsent may have been confirmed since.
    const confirmed = findStoredCopies(stored, current);
    const incomingMessages = stored.filter((message) => !confirmed.has(message));
    this.cache.write(
      chatId,
      mergeServerDataWithMemory({
        atRequest: [],
        incomingMessages,
        current,
        // All are treated as streaming, so that texts in memory win over the device's older copy.
        isRunning: () => true,
      }),
    );
  }

  #check(chatId: ChatId): void {
    if (this.#loads.has(String(chatId))) return;
    this.#load(chatId).catch((error: unknown) =>
      console.error('Failed to validate messages from server:', error),
    );
  }

  /** Loads a chat's messages; parallel calls share one request. */
  #load(chatId: ChatId): Promise<ChatMessage[]> {
    const key = String(chatId);
    const running = this.#loads.get(key);
    if (running) return running;
    const load = this.#read(chatId).finally(() => {
      if (this.#loads.get(key) === load) this.#loads.delete(key);
    });
    this.#loads.set(key, load);
    return load;
  }

  async #read(
    chatId: ChatId,
    { onlyLastPage = false, hasTurnEnded = false }: ReadOptions = {},
  ): Promise<ChatMessage[]> {
    const key = String(chatId);
    const generation = this.#userGeneration;
    const atRequest = this.cache.read(chatId);
    const lastPageCursor = onlyLastPage ? this.#lastPageCursors.get(key) : undefined;
    const cursor =
      lastPageCursor !== undefined && findLastMessage(atRequest, lastPageCursor) >= 0
        ? lastPageCursor
        : undefined;
    const response = await loadMessagesFromServer(chatId, { after: cursor }).catch((error: unknown) => {
      this.#outdated.add(key);
      throw error;
    });
    if (generation !== this.#userGeneration) return [];
    this.#outdated.delete(key);
    const { messages: incomingMessages, lastPageCursor: nextCursor } = response;
    const current = this.cache.read(chatId);
    const startOfPage = (list: ChatMessage[]) =>
      cursor === undefined ? 0 : findLastMessage(list, cursor) + 1;
    const firstIndex = startOfPage(current);
    // The message before the last page was removed meanwhile, so all pages are read.
    if (cursor !== undefined && firstIndex === 0) return this.#read(chatId, { hasTurnEnded });

    const incompleteAnswerId = this.#updateAwaitedAnswer(chatId, incomingMessages);
    // At the first read after a restart, no answer is awaited. If the service's copy is shorter than the
    // device's, the service has not stored all of it yet.
    const isFirstRead = !this.#lastPageCursors.has(key);
    const newest = current.slice(firstIndex).findLast(({ type }) => type === 'SYSTEM');
    if (isFirstRead && missingLength(incomingMessages, newest) > 0) this.#outdated.add(key);
    /** Its window was closed or the user signed out, or another window is sending it. */
    const isUnclaimed = (message: ChatMessage) =>
      Boolean(message.waiting) && !this.answers.isBeingSent(chatId, message);
    const tail = mergeServerDataWithMemory({
      atRequest: atRequest.slice(startOfPage(atRequest)),
      incomingMessages,
      current: current.slice(firstIndex),
      isRunning: (id) => id === incompleteAnswerId || this.answers.isRunning(chatId, id, hasTurnEnded),
    }).map((message) =>
      isUnclaimed(message) && !this.#canStillArrive(message)
        ? { ...message, waiting: false, failed: true }
        : message,
    );
    // An answer may end before its stream is opened, and a message may still arrive.
    if (tail.some((message) => isRunning(message) || isUnclaimed(message))) this.#outdated.add(key);
    this.#lastPageCursors.set(key, nextCursor);
    this.#loaded.add(key);
    const merged = stampMessagesWithChatId([...current.slice(0, firstIndex), ...tail], chatId);
    const isChanged =
      merged.length !== current.length || merged.some((message, index) => message !== current[index]);
    const list = isChanged ? this.cache.write(chatId, merged) : current;
    void this.stored.saveMessagesToStorage(chatId, list);
    return list;
  }

  /** Whether an unclaimed message was first seen only a short time ago. */
  #canStillArrive({ id }: ChatMessage): boolean {
    const now = performance.now();
    const since = this.#unclaimed.get(id) ?? now;
    const canArrive = now - since < LATE_MS;
    if (canArrive) this.#unclaimed.set(id, since);
    else this.#unclaimed.delete(id);
    return canArrive;
  }

  /**
   * Stops awaiting an answer that the service has stored completely. Otherwise returns the answer's id: its local text
   * must stay until then.
   */
  #updateAwaitedAnswer(chatId: ChatId, incomingMessages: ChatMessage[]): string | null {
    const awaited = this.#awaitedAnswers.get(String(chatId));
    if (!awaited) return null;
    // `Math.abs`, because the clock may have been set back.
    const isTimedOut = Math.abs(Date.now() - awaited.since) > STORED_ANSWER_TIMEOUT_MS;
    const missing = isTimedOut ? 0 : missingLength(incomingMessages, this.cache.find(chatId, awaited.id));
    // Not if the service's copy is longer than the local one: it may still grow.
    if (missing === 0) this.#awaitedAnswers.delete(String(chatId));
    return missing > 0 ? awaited.id : null;
  }
}

/** Returns how many characters the service's copy lacks; negative if it has more than the local one. */
function missingLength(stored: ChatMessage[], local: ChatMessage | undefined): number {
  if (!local) return 0;
  const copy = stored[findLastMessage(stored, local.id)];
  // The answer was stopped, failed or was withdrawn elsewhere.
  if (copy && copy.type !== local.type) return 0;
  return copy ? (local.message?.length ?? 0) - (copy.message?.length ?? 0) : Infinity;
}
