import type { ChatId, ChatMessage, MessageId } from '../types';
import { isSavedChat, stampMessagesWithChatId } from './chat-id';
import { findLastMessage } from './find-message';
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

/** The state of running answers that reads depend on. */
interface RunningAnswers {
  /** Whether the answer is still streaming. `turnOver`: the caller knows that the turn has ended. */
  isRunning(chatId: ChatId, messageId: string, turnOver: boolean): boolean;
  /** Whether this message is still being sent. */
  isBeingSent(chatId: ChatId, message: ChatMessage): boolean;
}
interface ReadOptions {
  /** Reads only the last page; at the end of a turn, earlier pages have not changed. */
  onlyLastPage?: boolean;
  turnOver?: boolean;
}

/** Loads a chat's messages into memory, first from the device, then from the service. */
export class MessageReads {
  readonly #loads = new Map<string, Promise<ChatMessage[]>>();
  /** By chat, the message before its last page. */
  readonly #lastPages = new Map<string, string | number | undefined>();
  /** Chats that were loaded from the device or the service; the others contain only streamed messages. */
  readonly #loaded = new Set<string>();
  /** By chat, a finished answer that the service has not completely stored yet. */
  readonly #awaitedAnswers = new Map<string, { id: string; since: number }>();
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
   * Returns messages from memory or the device and then checks them with the service; without any, reads them
   * from the service.
   */
  async get(chatId: ChatId, groupId?: number | null): Promise<ChatMessage[]> {
    if (groupId) {
      return stampMessagesWithChatId((await loadMessagesFromServer(chatId, { groupId })).messages, chatId);
    }
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    const key = String(chatId);
    await this.loadFromDevice(chatId);
    const held = this.cache.read(chatId);
    if (!held.length) return this.#load(chatId);
    if (this.#loaded.has(key) && !held.every(isUnsent))
      whenIdle(() => this.#check(chatId), MAX_CHECK_DELAY_MS, CHECK_DELAY_MS);
    else this.#check(chatId);
    return held;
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

  resetChat(chatId: ChatId): void {
    this.#loaded.delete(String(chatId));
    this.#lastPages.delete(String(chatId));
  }

  reset(): void {
    this.#userGeneration += 1;
    this.#loads.clear();
    this.#awaitedAnswers.clear();
    this.#outdated.clear();
    this.#loaded.clear();
    this.#lastPages.clear();
  }

  /** Loads the device's copy into memory, unless the chat has been loaded already. */
  async loadFromDevice(chatId: ChatId): Promise<void> {
    if (this.#loaded.has(String(chatId))) return;
    const user = this.#userGeneration;
    const stored = await this.stored.getMessagesFromStorageAsync(chatId);
    if (!stored?.length || user !== this.#userGeneration || this.#loaded.has(String(chatId))) return;
    this.#loaded.add(String(chatId));
    const current = this.cache.read(chatId);
    // Messages stored as unsent may have been confirmed since.
    const confirmed = findStoredCopies(stored, current);
    const server = stored.filter((message) => !confirmed.has(message));
    this.cache.write(
      chatId,
      mergeServerDataWithMemory({ before: [], server, now: current, isRunning: () => true }),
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
    { onlyLastPage = false, turnOver = false }: ReadOptions = {},
  ): Promise<ChatMessage[]> {
    const key = String(chatId);
    const user = this.#userGeneration;
    const before = this.cache.read(chatId);
    const known = onlyLastPage ? this.#lastPages.get(key) : undefined;
    const after = known !== undefined && findLastMessage(before, known) >= 0 ? known : undefined;
    const { messages: server, lastPageAfter } = await loadMessagesFromServer(chatId, { after }).catch(
      (error: unknown) => {
        this.#outdated.add(key);
        throw error;
      },
    );
    if (user !== this.#userGeneration) return [];
    this.#outdated.delete(key);
    const current = this.cache.read(chatId);
    const begin = after === undefined ? 0 : findLastMessage(current, after) + 1;
    if (after !== undefined && begin === 0) return this.#read(chatId, { turnOver });

    const { id: awaited, since = 0 } = this.#awaitedAnswers.get(key) ?? {};
    const isLate = Math.abs(Date.now() - since) > STORED_ANSWER_TIMEOUT_MS;
    const missing =
      awaited === undefined || isLate ? 0 : missingLength(server, this.cache.find(chatId, awaited));
    // If the service's copy is longer than the local one, it may still grow.
    if (missing === 0) this.#awaitedAnswers.delete(key);
    // Right after a restart, only the device's copy shows that the service has not stored the whole answer
    // yet.
    const newest = current.slice(begin).findLast(({ type }) => type === 'SYSTEM');
    if (!this.#lastPages.has(key) && missingLength(server, newest) > 0) this.#outdated.add(key);
    const tail = mergeServerDataWithMemory({
      before: before.slice(after === undefined ? 0 : findLastMessage(before, after) + 1),
      server,
      now: current.slice(begin),
      isRunning: (id) => (missing > 0 && id === awaited) || this.answers.isRunning(chatId, id, turnOver),
    }).map((message) =>
      message.waiting && !this.answers.isBeingSent(chatId, message)
        ? { ...message, waiting: false, failed: true }
        : message,
    );
    this.#lastPages.set(key, lastPageAfter);
    this.#loaded.add(key);
    const merged = stampMessagesWithChatId([...current.slice(0, begin), ...tail], chatId);
    const changed =
      merged.length !== current.length || merged.some((message, index) => message !== current[index]);
    const list = changed ? this.cache.write(chatId, merged) : current;
    void this.stored.saveMessagesToStorage(chatId, list);
    return list;
  }
}

/** Returns how many characters the service's copy lacks; negative if it has more than the local one. */
function missingLength(server: ChatMessage[], held: ChatMessage | undefined): number {
  if (!held) return 0;
  const copy = server[findLastMessage(server, held.id)];
  // The answer was stopped, failed or was withdrawn elsewhere.
  if (copy && copy.type !== held.type) return 0;
  return copy ? (held.message?.length ?? 0) - (copy.message?.length ?? 0) : Infinity;
}
