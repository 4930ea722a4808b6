import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import { isSavedChat } from '../messages/chat-id';
import { fetchChatStreamStatus, type StreamStatus } from './stream-status';

const STREAM_STATUS_POLL_INTERVAL_MS = 3000;
/** While the service cannot be asked, it is asked less and less. */
const MAX_SLOWDOWN = 10;

/** Notices answers that run in the chat on screen without this client listening. */
export class StatusPoll {
  #watched: ChatId | null = null;
  /** An answer that runs in the chat on screen has been heard, or asked for. */
  #isKnown = false;
  /** At the last look an answer ran there. */
  #wasActive = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #failures = 0;

  constructor(private readonly session: ChatSession) {}

  watch(chatId: ChatId | null): void {
    this.#watched = isSavedChat(chatId) ? chatId : null;
    this.#isKnown = false;
    this.#wasActive = false;
    this.#failures = 0;
    void this.#tickAndRepeat();
  }

  isWatched = (chatId: ChatId): boolean => String(this.#watched) === String(chatId);
  get watched(): ChatId | null {
    return this.#watched;
  }

  /**
   * The answer that runs in the chat on screen before anybody here can have heard of it: right after a start, or
   * to a question that was given up.
   */
  async findOtherAnswer(chatId: ChatId, isUnsure: boolean): Promise<StreamStatus | null> {
    if ((this.#isKnown && !isUnsure) || !this.isWatched(chatId)) return null;
    // A question waits for this.
    const status = await fetchChatStreamStatus(chatId, { timeLimit: STREAM_STATUS_POLL_INTERVAL_MS });
    return status?.active ? status : null;
  }

  /** Begins, or begins anew, with a tick at once. Without an account or a chat it rests. */
  restart(): void {
    this.#failures = 0;
    void this.#tickAndRepeat();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  async runStreamStatusPollTick(chatId: ChatId): Promise<void> {
    const { recovery, states, streams, turns, reads, account } = this.session;
    const isCaredFor = () => streams.hasActiveSseConnection(chatId) || recovery.isRecovering(chatId);
    if (this.isWatched(chatId) && streams.connection(chatId)) this.#isKnown = true;
    if (!account || isCaredFor()) return;
    const status = await fetchChatStreamStatus(chatId);
    if (status && this.isWatched(chatId)) this.#isKnown = true;
    const failures = this.#failures;
    this.#failures = status ? 0 : failures + 1;
    if (!status || isCaredFor() || this.session.account?.userId !== account.userId) return;
    const hasEnded = this.#wasActive && !status.active;
    this.#wasActive = status.active;
    const isOpenQuestion = states.isBusy(chatId) || turns.get(chatId)?.isOutcomeUnknown === true;
    if (status.active || isOpenQuestion) await recovery.recoverChatStream(chatId, { status });
    else if (hasEnded || failures || reads.isOutdated(chatId)) {
      // Out of reach until now, as a colleague's answer is while it runs: what has ended or been asked elsewhere is news.
      await reads.refresh(chatId, { onlyLastPage: true }).catch(() => {
        this.#failures = failures + 1;
      });
    }
  }

  async #tickAndRepeat(): Promise<void> {
    this.stop();
    const chatId = this.#watched;
    if (chatId === null || !this.session.account) return;
    const again = () => void this.#tickAndRepeat();
    const timer = setTimeout(again, STREAM_STATUS_POLL_INTERVAL_MS);
    this.#timer = timer;
    await this.runStreamStatusPollTick(chatId);
    if (this.#timer !== timer || !this.#failures) return;
    clearTimeout(timer);
    this.#timer = setTimeout(
      again,
      STREAM_STATUS_POLL_INTERVAL_MS * Math.min(2 ** this.#failures, MAX_SLOWDOWN),
    );
  }
}
