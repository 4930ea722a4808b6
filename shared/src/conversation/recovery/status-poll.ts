import { readBeforeAction } from '@/core/http/read-before-action';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import { isSavedChat, sameId } from '../messages/chat-id';
import { fetchChatStreamStatus, readStreamStatus, type StreamStatus } from './stream-status';

const STREAM_STATUS_POLL_INTERVAL_MS = 3000;
/** The maximum factor by which the interval grows while the service is unreachable. */
const MAX_SLOWDOWN = 10;

/** The visible chat, and what this client knows about it. */
interface WatchedChat {
  readonly id: ChatId | null;
  /** Whether this client knows if an answer is running. */
  knowsIfActive: boolean;
  /** Whether an answer was running at the last poll. */
  wasActive: boolean;
  /** Consecutive polls whose status or missing messages could not be read. */
  failures: number;
}
const watchedChat = (id: ChatId | null): WatchedChat => ({
  id,
  knowsIfActive: false,
  wasActive: false,
  failures: 0,
});

/**
 * Detects answers in the visible chat that this client does not stream, for example started on another
 * device.
 */
export class StatusPoll {
  /** Replaced when another chat is opened, so that late responses do not change what is known about it. */
  #chat = watchedChat(null);
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly session: ChatSession) {}

  watch(chatId: ChatId | null): void {
    this.#chat = watchedChat(isSavedChat(chatId) ? chatId : null);
    void this.#tickAndRepeat();
  }

  get watched(): ChatId | null {
    return this.#chat.id;
  }
  isWatched = (chatId: ChatId): boolean => sameId(this.watched, chatId);

  /**
   * Returns an answer running in the visible chat that this client does not know yet: right after a start or an
   * outage, or after a message whose outcome is unknown.
   */
  async findOtherAnswer(chatId: ChatId, isOutcomeUnknown: boolean): Promise<StreamStatus | null> {
    if ((this.#chat.knowsIfActive && !isOutcomeUnknown) || !this.isWatched(chatId)) return null;
    // A message to be sent waits for this request: it would end the other answer.
    const limit = { timeoutMs: STREAM_STATUS_POLL_INTERVAL_MS };
    const { data, error } = await readBeforeAction(() => readStreamStatus(chatId, limit));
    return error === undefined && data.active ? data : null;
  }

  /** Starts or restarts polling with an immediate request. Does nothing without an account or a visible chat. */
  restart(): void {
    this.#chat.failures = 0;
    void this.#tickAndRepeat();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  /** Requests the chat's status, unless this client is streaming or recovering its answer. */
  async runStreamStatusPollTick(chatId: ChatId): Promise<void> {
    const { recovery, streams, account } = this.session;
    const chat = this.#chat;
    const isFollowed = () => streams.hasActiveSseConnection(chatId) || recovery.isRecovering(chatId);
    // With a connection, also after its answer has ended, no other answer is running.
    if (streams.connection(chatId)) chat.knowsIfActive = true;
    if (!account || isFollowed()) return;
    const status = await fetchChatStreamStatus(chatId);
    // After an outage the next message must check again: another device may have started an answer meanwhile.
    chat.knowsIfActive = status !== null;
    const earlierFailures = chat.failures;
    chat.failures = status ? 0 : earlierFailures + 1;
    if (!status || isFollowed() || this.session.account?.userId !== account.userId) return;
    const hasEnded = chat.wasActive && !status.active;
    chat.wasActive = status.active;
    // A colleague's answer cannot be streamed, so it is read once it has ended.
    const isCurrent = await this.#catchUp(chatId, status, hasEnded || earlierFailures > 0);
    if (!isCurrent) chat.failures = earlierFailures + 1;
  }

  /** Resumes a running answer, or reads messages that may be missing. Returns false if they could not be read. */
  async #catchUp(chatId: ChatId, status: StreamStatus, mayLackMessages: boolean): Promise<boolean> {
    const { recovery, states, loader } = this.session;
    if (status.active || states.isBusy(chatId) || states.isOutcomeUnknown(chatId)) {
      await recovery.recoverChatStream(chatId, { status });
      return true;
    }
    if (!mayLackMessages && !loader.isOutdated(chatId)) return true;
    return loader.tryRefresh(chatId, { onlyLastPage: true });
  }

  async #tickAndRepeat(): Promise<void> {
    this.stop();
    const chat = this.#chat;
    if (chat.id === null || !this.session.account) return;
    const repeat = () => void this.#tickAndRepeat();
    // Set before the request, so that a slow response does not delay the next poll.
    const timer = setTimeout(repeat, STREAM_STATUS_POLL_INTERVAL_MS);
    this.#timer = timer;
    await this.runStreamStatusPollTick(chat.id);
    if (this.#timer !== timer || !chat.failures) return;
    clearTimeout(timer);
    const slowdown = Math.min(2 ** chat.failures, MAX_SLOWDOWN);
    this.#timer = setTimeout(repeat, STREAM_STATUS_POLL_INTERVAL_MS * slowdown);
  }
}
