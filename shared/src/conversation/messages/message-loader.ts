import { LATE_MS } from '@/core/http/lost-response';
import type { ChatId, ChatMessage, MessageId } from '../types';
import { isSavedChat, stampMessagesWithChatId } from './chat-id';
import { findLastMessageIndex, isRunning } from './find-message';
import { whenIdle } from './idle';
import { mergeServerDataWithMemory, type MergeInput } from './merge-three-ways';
import type { ChatMessageCache } from './message-cache';
import { loadMessagesFromServer } from './read-pages';
import type { StoredMessages } from './stored-messages';
import { findStoredCopies, isUnsent } from './unsent-messages';

const MAX_CHECK_DELAY_MS = 2000;
const CHECK_DELAY_MS = 500;
/** After this time, the answer stored by the service counts as complete. */
const STORED_ANSWER_TIMEOUT_MS = 60_000;

/** What the loader must know about the chat's streams. */
interface Streams {
  /** Whether the answer is still streaming. `hasTurnEnded` is set if the caller knows that the turn has ended. */
  isRunning(chatId: ChatId, messageId: string, hasTurnEnded: boolean): boolean;
  /** Whether this window is still sending the message. */
  isBeingSent(chatId: ChatId, message: ChatMessage): boolean;
}
interface ReadOptions {
  /** Reads only the last page; at the end of a turn, earlier pages have not changed. */
  onlyLastPage?: boolean;
  hasTurnEnded?: boolean;
}

/** What was loaded of a chat. */
interface LoadedChat {
  /** A running request that parallel calls share. */
  load?: Promise<ChatMessage[]> | undefined;
  /** The messages come from the device or the service; else only from streams. */
  isLoaded?: boolean;
  /** Set once the chat was read from the service: the message before its last page, with which this page can be read again. */
  lastPage?: { cursor: MessageId | undefined } | undefined;
  /** The last read failed, or what it returned may change: an answer is running or not completely stored. */
  isOutdated?: boolean;
  /** A finished answer that the service has not completely stored yet. */
  awaitedAnswer?: { id: string; since: number } | undefined;
}

/** Loads a chat's messages into memory, first from the device, then from the service. */
export class MessageLoader {
  /** Replaced when the user changes, so that responses for an earlier user are recognized. */
  #chats = new Map<string, LoadedChat>();
  /** When messages that no window seems to send were first seen; not by the device's clock, which may be changed. */
  readonly #unclaimedSince = new Map<MessageId, number>();

  constructor(
    private readonly cache: ChatMessageCache,
    private readonly stored: StoredMessages,
    private readonly streams: Streams,
  ) {}

  #chat(chatId: ChatId): LoadedChat {
    const chat = this.#chats.get(String(chatId)) ?? {};
    this.#chats.set(String(chatId), chat);
    return chat;
  }
  #isCurrentUser = (chatId: ChatId, chat: LoadedChat): boolean => this.#chats.get(String(chatId)) === chat;

  /**
   * Returns the messages in memory or on the device, and checks them with the service in the background. If
   * there are none, waits for the service. The messages of a favourite (`groupId`) always come from the service.
   */
  async get(chatId: ChatId, groupId?: number | null): Promise<ChatMessage[]> {
    if (groupId) {
      return stampMessagesWithChatId((await loadMessagesFromServer(chatId, { groupId })).messages, chatId);
    }
    if (!isSavedChat(chatId)) return this.cache.read(chatId);
    await this.loadFromDevice(chatId);
    const cached = this.cache.read(chatId);
    if (!cached.length) return this.#load(chatId);
    // A user who sees only new messages is waiting for the earlier ones.
    const hasEarlierMessages = this.#chat(chatId).isLoaded && !cached.every(isUnsent);
    if (hasEarlierMessages)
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
    this.#chat(chatId).awaitedAnswer = { id: String(messageId), since: Date.now() };
  }
  /** The answer that is awaited; each call of `awaitStoredAnswer` makes it a new object. */
  awaitedAnswer = (chatId: ChatId): object | undefined => this.#chat(chatId).awaitedAnswer;
  /** Accepts the service's copy, even if it is shorter. */
  stopAwaitingStoredAnswer(chatId: ChatId): void {
    this.#chat(chatId).awaitedAnswer = undefined;
  }

  isOutdated = (chatId: ChatId): boolean => this.#chat(chatId).isOutdated === true;
  /** Whether the chat was read from the service since the page was opened, and completely the last time. */
  isCurrent = (chatId: ChatId): boolean =>
    this.#chat(chatId).lastPage !== undefined && !this.isOutdated(chatId);

  resetChat(chatId: ChatId): void {
    Object.assign(this.#chat(chatId), { isLoaded: false, lastPage: undefined });
  }

  reset(): void {
    this.#chats = new Map();
  }

  /** Loads the device's copy into memory, unless the chat has been loaded already. */
  async loadFromDevice(chatId: ChatId): Promise<void> {
    const chat = this.#chat(chatId);
    if (chat.isLoaded) return;
    const stored = await this.stored.getMessagesFromStorageAsync(chatId);
    if (!stored?.length || chat.isLoaded || !this.#isCurrentUser(chatId, chat)) return;
    chat.isLoaded = true;
    const current = this.cache.read(chatId);
    // Messages stored as unsent may have been confirmed since.
    const confirmed = findStoredCopies(stored, current);
    const incomingMessages = stored.filter((message) => !confirmed.has(message));
    // Texts in memory are newer than the device's copy.
    const merged = mergeServerDataWithMemory({
      atRequest: [],
      incomingMessages,
      current,
      keepsLocalText: () => true,
    });
    this.cache.write(chatId, merged);
    this.stored.noteShown(merged);
  }

  #check(chatId: ChatId): void {
    if (this.#chat(chatId).load) return;
    this.#load(chatId).catch((error: unknown) =>
      console.error('Failed to validate messages from server:', error),
    );
  }

  /** Loads a chat's messages; parallel calls share one request. */
  #load(chatId: ChatId): Promise<ChatMessage[]> {
    const chat = this.#chat(chatId);
    chat.load ??= this.#read(chatId).finally(() => {
      chat.load = undefined;
    });
    return chat.load;
  }

  async #read(
    chatId: ChatId,
    { onlyLastPage = false, hasTurnEnded = false }: ReadOptions = {},
  ): Promise<ChatMessage[]> {
    const chat = this.#chat(chatId);
    const atRequest = this.cache.read(chatId);
    const lastCursor = onlyLastPage ? chat.lastPage?.cursor : undefined;
    /** Only the messages after this one are read; undefined: all. */
    const cursor = findLastMessageIndex(atRequest, lastCursor) >= 0 ? lastCursor : undefined;
    const response = await loadMessagesFromServer(chatId, { after: cursor }).catch((error: unknown) => {
      chat.isOutdated = true;
      throw error;
    });
    const failures = await this.#readFailures(chatId);
    if (!this.#isCurrentUser(chatId, chat)) return [];
    const [earlier, current] = splitAfter(this.cache.read(chatId), cursor);
    const wasCursorRemoved = cursor !== undefined && !earlier.length;
    if (wasCursorRemoved) return this.#read(chatId, { hasTurnEnded });

    const { messages: incomingMessages, lastPageCursor } = response;
    const input = { atRequest: splitAfter(atRequest, cursor)[1], incomingMessages, current };
    const merged = this.#merge(chatId, input, hasTurnEnded).map((message) =>
      this.#failIfLost(chatId, message, failures),
    );

    // After a restart no answer is awaited, but the service may still have less of the last one than the device.
    const isFirstRead = !chat.lastPage;
    const lastAnswer = current.findLast(({ type }) => type === 'SYSTEM');
    const isStoredLate = isFirstRead && missingLength(incomingMessages, lastAnswer) > 0;
    chat.isOutdated = isStoredLate || this.#mayChange(chatId, merged);
    chat.lastPage = { cursor: lastPageCursor };
    chat.isLoaded = true;

    return this.#store(chatId, [...earlier, ...merged]);
  }

  /** A running answer may end before its stream is opened, and a message that no window seems to send may still arrive. */
  #mayChange = (chatId: ChatId, messages: ChatMessage[]): boolean =>
    messages.some((message) => isRunning(message) || this.#isUnclaimed(chatId, message));

  /** Merges the service's messages into the local ones. */
  #merge(chatId: ChatId, input: Omit<MergeInput, 'keepsLocalText'>, hasTurnEnded: boolean): ChatMessage[] {
    const incompleteAnswerId = this.#updateAwaitedAnswer(chatId, input.incomingMessages);
    return mergeServerDataWithMemory({
      ...input,
      keepsLocalText: (id) => id === incompleteAnswerId || this.streams.isRunning(chatId, id, hasTurnEnded),
    });
  }

  /** Stores the messages on the device, and in memory if they have changed: each new list renders the chat again. */
  #store(chatId: ChatId, messages: ChatMessage[]): ChatMessage[] {
    const current = this.cache.read(chatId);
    const next = stampMessagesWithChatId(messages, chatId);
    const isChanged =
      next.length !== current.length || next.some((message, index) => message !== current[index]);
    const list = isChanged ? this.cache.write(chatId, next) : current;
    void this.stored.saveMessagesToStorage(chatId, list);
    return list;
  }

  /**
   * Whether this window does not know what became of a message that was being sent: another window is sending it, or its window
   * was closed, or the user had signed out.
   */
  #isUnclaimed = (chatId: ChatId, message: ChatMessage): boolean =>
    Boolean(message.waiting) && !this.streams.isBeingSent(chatId, message);

  /** If a message is unclaimed, another window may have stored that it has failed, and why. */
  async #readFailures(chatId: ChatId): Promise<ChatMessage[]> {
    const isAnyUnclaimed = this.cache.read(chatId).some((message) => this.#isUnclaimed(chatId, message));
    const stored = isAnyUnclaimed ? await this.stored.getMessagesFromStorageAsync(chatId) : null;
    return stored?.filter(({ failed }) => failed) ?? [];
  }

  /** Marks an unclaimed message as failed if another window has, or once it can no longer arrive. */
  #failIfLost(chatId: ChatId, message: ChatMessage, failures: readonly ChatMessage[]): ChatMessage {
    if (!this.#isUnclaimed(chatId, message)) return message;
    const failure = failures.find(({ id }) => id === message.id);
    const now = performance.now();
    const since = this.#unclaimedSince.get(message.id) ?? now;
    this.#unclaimedSince.set(message.id, since);
    if (!failure && now - since < LATE_MS) return message;
    this.#unclaimedSince.delete(message.id);
    return failure ?? { ...message, waiting: false, failed: true };
  }

  /**
   * Stops awaiting an answer that the service has stored completely. Otherwise returns the answer's id: its local text
   * must stay until then.
   */
  #updateAwaitedAnswer(chatId: ChatId, incomingMessages: ChatMessage[]): string | null {
    const { awaitedAnswer } = this.#chat(chatId);
    if (!awaitedAnswer) return null;
    const { id, since } = awaitedAnswer;
    // `Math.abs`, because the clock may have been set back.
    const isTimedOut = Math.abs(Date.now() - since) > STORED_ANSWER_TIMEOUT_MS;
    const missing = isTimedOut ? 0 : missingLength(incomingMessages, this.cache.find(chatId, id));
    // Not if the service's copy is longer than the local one: it may still grow.
    if (missing === 0) this.stopAwaitingStoredAnswer(chatId);
    return missing > 0 ? id : null;
  }
}

/** Splits a list after the message with this id. Without an id, or if it is missing, the first part is empty. */
function splitAfter(list: ChatMessage[], id: MessageId | undefined): [ChatMessage[], ChatMessage[]] {
  const start = id === undefined ? 0 : findLastMessageIndex(list, id) + 1;
  return [list.slice(0, start), list.slice(start)];
}

/** Returns how many characters the service's copy lacks; negative if it has more than the local one. */
function missingLength(stored: ChatMessage[], local: ChatMessage | undefined): number {
  if (!local) return 0;
  const copy = stored[findLastMessageIndex(stored, local.id)];
  // The answer was stopped, failed or was withdrawn elsewhere.
  if (copy && copy.type !== local.type) return 0;
  return copy ? (local.message?.length ?? 0) - (copy.message?.length ?? 0) : Infinity;
}
