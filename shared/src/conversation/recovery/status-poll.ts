import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import { isSavedChat } from '../messages/chat-id';
import { fetchChatStreamStatus, type StreamStatus } from './stream-status';

const STREAM_STATUS_POLL_INTERVAL_MS = 3000;
/** The maximum factor by which the interval grows while the service is unreachable. */
const MAX_SLOWDOWN = 10;

/**
 * Detects answers in the visible chat that this client does not stream, for example started on another
 * device.
 */
export class StatusPoll {
  #watched: ChatId | null = null;
  /** Whether this client knows if an answer is running in the visible chat. */
  #knowsIfActive = false;
  /** Whether an answer was running there at the last poll. */
  #wasActive = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #failures = 0;

  constructor(private readonly session: ChatSession) {}

  watch(chatId: ChatId | null): void {
    this.#watched = isSavedChat(chatId) ? chatId : null;
    this.#knowsIfActive = false;
    this.#wasActive = false;
    this.#failures = 0;
    void this.#tickAndRepeat();
  }

  isWatched = (chatId: ChatId): boolean => String(this.#watched) === String(chatId);
  get watched(): ChatId | null {
    return this.#watched;
  }

  /**
   * Returns an answer running in the visible chat that this client does not know yet: right after a start or an
   * outage, or after a message whose outcome is unknown.
   */
  async findOtherAnswer(chatId: ChatId, isOutcomeUnknown: boolean): Promise<StreamStatus | null> {
    if ((this.#knowsIfActive && !isOutcomeUnknown) || !this.isWatched(chatId)) return null;
    // A message to be sent waits for this request.
    const status = await fetchChatStreamStatus(chatId, { timeoutMs: STREAM_STATUS_POLL_INTERVAL_MS });
    return status?.active ? status : null;
  }

  /**
   * Starts or restarts polling with an immediate request. Does nothing without an account or a visible chat.
   */
  restart(): void {
    this.#failures = 0;
    void this.#tickAndRepeat();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  async runStreamStatusPollTick(chatId: ChatId): Promise<void> {
    const { recovery, states, streams, loader, account } = this.session;
    const isHandled = () => streams.hasActiveSseConnection(chatId) || recovery.isRecovering(chatId);
    if (this.isWatched(chatId) && streams.connection(chatId)) this.#knowsIfActive = true;
    if (!account || isHandled()) return;
    const status = await fetchChatStreamStatus(chatId);
    // After an outage the next message must check again: another device may have started an answer meanwhile.
    if (this.isWatched(chatId)) this.#knowsIfActive = status !== null;
    const earlierFailures = this.#failures;
    this.#failures = status ? 0 : earlierFailures + 1;
    if (!status || isHandled() || this.session.account?.userId !== account.userId) return;
    const hasEnded = this.#wasActive && !status.active;
    this.#wasActive = status.active;
    const isPending = states.isBusy(chatId) || states.isOutcomeUnknown(chatId);
    if (status.active || isPending) return recovery.recoverChatStream(chatId, { status });
    // A colleague's answer cannot be streamed, so it is read once it has ended.
    const mayLackMessages = hasEnded || earlierFailures > 0 || loader.isOutdated(chatId);
    if (!mayLackMessages) return;
    const isRead = await loader.tryRefresh(chatId, { onlyLastPage: true });
    if (!isRead) this.#failures = earlierFailures + 1;
  }

  async #tickAndRepeat(): Promise<void> {
    this.stop();
    const chatId = this.#watched;
    if (chatId === null || !this.session.account) return;
    const repeat = () => void this.#tickAndRepeat();
    const timer = setTimeout(repeat, STREAM_STATUS_POLL_INTERVAL_MS);
    this.#timer = timer;
    await this.runStreamStatusPollTick(chatId);
    if (this.#timer !== timer || !this.#failures) return;
    clearTimeout(timer);
    this.#timer = setTimeout(
      repeat,
      STREAM_STATUS_POLL_INTERVAL_MS * Math.min(2 ** this.#failures, MAX_SLOWDOWN),
    );
  }
}
