import type { ChatId, ChatMessage, MessageId } from '../types';
import { isSavedChat, stampMessagesWithChatId } from './chat-id';
import { findLastMessage } from './find-message';
import { whenIdle } from './idle';
import { mergeServerDataWithMemory } from './merge-three-ways';
import type { ChatMessageCache } from './message-cache';
import { loadMessagesFromServer } from './read-pages';
import type { StoredMessages } from './stored-messages';
import { findStoredCopies, isUnsent } from './unsent-messages';

const CHECK_WITHIN = 2000;
const CHECK_OTHERWISE = 500;
/** Later than this, what the service has stored of an answer is all that there will be. */
const COPY_WITHIN = 60_000;

/** What a read must know about the running answers. */
interface RunningAnswers {
  /** Whether the stream still writes this answer; `turnOver` when the caller knows that its turn has ended. */
  isRunning(chatId: ChatId, messageId: string, turnOver: boolean): boolean;
  /** Whether this unsent message is still on its way. */
  isBeingSent(chatId: ChatId, message: ChatMessage): boolean;
}
interface ReadOptions {
  /** Read again only the last page; the ones before it hold nothing new at the end of a turn. */
  onlyLastPage?: boolean;
  turnOver?: boolean;
}

/** Brings a chat's messages into memory: from the device first, then from the service, whose answer is merged. */
export class MessageReads {
  readonly #loads = new Map<string, Promise<ChatMessage[]>>();
  /** Behind which message the last page of a chat begins. */
  readonly #lastPages = new Map<string, string | number | undefined>();
  /** Chats of which memory holds more than what has streamed in. */
  readonly #complete = new Set<string>();
  /** By chat, an answer that has ended here, until the service's copy of it is complete too. */
  readonly #awaited = new Map<string, { id: string; since: number }>();
  /** Chats whose last reading has failed, or came too early: what is here may be old. */
  readonly #missed = new Set<string>();
  /** Counts the users; an answer for an earlier one is dropped. */
  #user = 0;

  constructor(
    private readonly cache: ChatMessageCache,
    private readonly stored: StoredMessages,
    private readonly answers: RunningAnswers,
  ) {}

  /** At once from memory or the device, with a check against the service to follow; else from the service. */
  async get(chatId: ChatId, groupId?: number | null): Promise<ChatMessage[]> {
    if (groupId) {
      return stampMessagesWithChatId((await loadMessagesFromServer(chatId, { groupId })).messages, chatId);
    }
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    const key = String(chatId);
    await this.loadFromDevice(chatId);
    const held = this.cache.read(chatId);
    if (!held.length) return this.#load(chatId);
    if (this.#complete.has(key) && !held.every(isUnsent))
      whenIdle(() => this.#check(chatId), CHECK_WITHIN, CHECK_OTHERWISE);
    else this.#check(chatId);
    return held;
  }

  /** Asks the service now. */
  async refresh(chatId: ChatId, options: ReadOptions = {}): Promise<ChatMessage[]> {
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    try {
      return await this.#read(chatId, options);
    } catch (error) {
      console.error('Failed to refresh messages from server:', error);
      throw error;
    }
  }

  /** This answer is over, but what the service stores of it may come late: till then the one here stays. */
  awaitStoredAnswer(chatId: ChatId, messageId: MessageId): void {
    this.#awaited.set(String(chatId), { id: String(messageId), since: Date.now() });
  }
  isAwaitingStoredAnswer = (chatId: ChatId): boolean => this.#awaited.has(String(chatId));
  /** The service has had time enough: what it stores counts. */
  stopAwaitingStoredAnswer(chatId: ChatId): void {
    this.#awaited.delete(String(chatId));
  }

  isOutdated = (chatId: ChatId): boolean => this.#missed.has(String(chatId));

  forget(chatId: ChatId): void {
    this.#complete.delete(String(chatId));
    this.#lastPages.delete(String(chatId));
  }

  forgetAll(): void {
    this.#user += 1;
    this.#loads.clear();
    this.#awaited.clear();
    this.#missed.clear();
    this.#complete.clear();
    this.#lastPages.clear();
  }

  /** Brings the device's copy into memory, unless more is there already. */
  async loadFromDevice(chatId: ChatId): Promise<void> {
    if (this.#complete.has(String(chatId))) return;
    const user = this.#user;
    const stored = await this.stored.getMessagesFromStorageAsync(chatId);
    if (!stored?.length || user !== this.#user || this.#complete.has(String(chatId))) return;
    this.#complete.add(String(chatId));
    const now = this.cache.read(chatId);
    // What was unsent when it was written may have been confirmed since.
    const confirmed = findStoredCopies(stored, now);
    const server = stored.filter((message) => !confirmed.has(message));
    this.cache.write(chatId, mergeServerDataWithMemory({ before: [], server, now, isRunning: () => true }));
  }

  #check(chatId: ChatId): void {
    if (this.#loads.has(String(chatId))) return;
    this.#load(chatId).catch((error: unknown) =>
      console.error('Failed to validate messages from server:', error),
    );
  }

  /** Several callers share one load. */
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
    const user = this.#user;
    const before = this.cache.read(chatId);
    const known = onlyLastPage ? this.#lastPages.get(key) : undefined;
    const after = known !== undefined && findLastMessage(before, known) >= 0 ? known : undefined;
    const { messages: server, lastPageAfter } = await loadMessagesFromServer(chatId, { after }).catch(
      (error: unknown) => {
        this.#missed.add(key);
        throw error;
      },
    );
    if (user !== this.#user) return [];
    this.#missed.delete(key);
    const now = this.cache.read(chatId);
    const begin = after === undefined ? 0 : findLastMessage(now, after) + 1;
    if (after !== undefined && begin === 0) return this.#read(chatId, { turnOver });

    const { id: awaited, since = 0 } = this.#awaited.get(key) ?? {};
    const isLate = Math.abs(Date.now() - since) > COPY_WITHIN;
    const missing =
      awaited === undefined || isLate ? 0 : missingLength(server, this.cache.find(chatId, awaited));
    // A copy that is further than the text here may still grow.
    if (missing === 0) this.#awaited.delete(key);
    // Right after a restart only the device's copy tells that the service has yet to write the rest of an answer down.
    const newest = now.slice(begin).findLast(({ type }) => type === 'SYSTEM');
    if (!this.#lastPages.has(key) && missingLength(server, newest) > 0) this.#missed.add(key);
    const tail = mergeServerDataWithMemory({
      before: before.slice(after === undefined ? 0 : findLastMessage(before, after) + 1),
      server,
      now: now.slice(begin),
      isRunning: (id) => (missing > 0 && id === awaited) || this.answers.isRunning(chatId, id, turnOver),
    }).map((message) =>
      message.waiting && !this.answers.isBeingSent(chatId, message)
        ? { ...message, waiting: false, failed: true }
        : message,
    );
    this.#lastPages.set(key, lastPageAfter);
    this.#complete.add(key);
    const merged = stampMessagesWithChatId([...now.slice(0, begin), ...tail], chatId);
    const changed = merged.length !== now.length || merged.some((message, at) => message !== now[at]);
    const list = changed ? this.cache.write(chatId, merged) : now;
    void this.stored.saveMessagesToStorage(chatId, list);
    return list;
  }
}

/** How much the service's copy of an answer lacks of the one here; less than nothing when it says more. */
function missingLength(server: ChatMessage[], held: ChatMessage | undefined): number {
  if (!held) return 0;
  const copy = server[findLastMessage(server, held.id)];
  // Stopped, failed or taken back, which nobody has heard here: that is news.
  if (copy && copy.type !== held.type) return 0;
  return copy ? (held.message?.length ?? 0) - (copy.message?.length ?? 0) : Infinity;
}
