import { GATEWAY_TIMEOUT, isPermanentRefusal, readWithRetries } from '@/core/http/lost-response';
import { showGlobalToast } from '@/design/theme';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import { compareStreamEventIds } from '../messages/event-ids';
import { isRunning } from '../messages/find-message';
import { confirmIfStored, failSend, settleSend } from '../stream/settle-send';
import type { Turn } from '../stream/turn';
import { mergePartialSnapshotIntoMessages } from './adopt-snapshot';
import { arrivesLate, confirmWhenStored, READ_DELAYS_MS, refreshAfterTurn } from './read-stored';
import { RetryPlan } from './retry-plan';
import {
  fetchChatStreamStatus,
  readStreamStatus,
  type PartialSnapshot,
  type StreamStatus,
} from './stream-status';

interface RecoveryOptions {
  /** Only reads the stored messages. */
  syncOnly?: boolean;
  /** The chat's status, if it was just read. */
  status?: StreamStatus;
}

/**
 * Restores interrupted answers, each chat separately: a lost stream is followed by attempts with increasing delays, each of which
 * resumes the answer if it is still running, and else reads the stored messages.
 */
export class StreamRecovery {
  readonly #recoveryInFlight = new Map<string, Promise<void>>();
  readonly #plans = new Map<string, RetryPlan>();

  constructor(private readonly session: ChatSession) {}

  /** Whether a recovery of this chat is running or scheduled. */
  isRecovering = (chatId: ChatId): boolean =>
    this.#recoveryInFlight.has(String(chatId)) || this.#plans.get(String(chatId))?.isWaiting === true;

  /**
   * Handles a stream that broke before the answer was complete. `status` is that of an error response, or 0
   * for a broken connection.
   */
  handleStreamLoss(chatId: ChatId, status = 0): void {
    const { states, turns } = this.session;
    const key = String(chatId);
    const plan = this.#plans.get(key) ?? new RetryPlan();
    this.#plans.set(key, plan);
    const turn = turns.get(chatId);
    if (turn?.stage === 'sending' && status === GATEWAY_TIMEOUT) {
      turn.stage = 'late';
      showGlobalToast('服务响应较慢，正在确认消息是否送达', 'info');
    }
    const retry = () => void this.recoverChatStream(chatId);
    const isUnsent = turn?.isAccepted === false;
    if (plan.schedule(retry, status, isUnsent)) states.setSSEState(chatId, 'lost');
    else this.#fail(chatId);
  }

  /**
   * Handles a stream that ended without the answer's end: resumes it if the answer is still running, else
   * reads the stored messages.
   */
  async handleStreamEnd(chatId: ChatId): Promise<void> {
    // After the session was lost, the answer is resumed or read once the user has signed in again.
    if (!this.session.account) return this.handleStreamLoss(chatId);
    return this.#runRecovery(String(chatId), async () => {
      // If a single failure counted as the end, the user's next message would end the answer.
      const status = await readWithRetries(() => readStreamStatus(chatId));
      if (this.session.streams.hasActiveSseConnection(chatId)) return;
      if (status.error === undefined && status.data.active) this.handleStreamLoss(chatId);
      else await this.syncMessagesFromServer(chatId);
    });
  }

  /** Resumes all interrupted answers at once, after the network or the session has returned. */
  resumeAll(): void {
    const { states, streams } = this.session;
    for (const chatId of states.busyChats()) if (!streams.isOpen(chatId)) void this.recoverChatStream(chatId);
  }

  /** Resets the retry delays; also called when new content arrives. */
  resetRetries(chatId: ChatId): void {
    this.#plans.get(String(chatId))?.cancel();
    this.#plans.delete(String(chatId));
  }

  clear(): void {
    for (const plan of this.#plans.values()) plan.cancel();
    this.#plans.clear();
    this.#recoveryInFlight.clear();
  }

  /**
   * Checks whether the answer is still running, and resumes it or reads the stored messages. Runs once at a
   * time per chat.
   */
  recoverChatStream(chatId: ChatId, { syncOnly, status }: RecoveryOptions = {}): Promise<void> {
    const key = String(chatId);
    const running = this.#recoveryInFlight.get(key);
    if (running) return running;
    if (!this.session.account) return Promise.resolve();
    return this.#runRecovery(key, () => (syncOnly ? this.#syncOnly(chatId) : this.#recover(chatId, status)));
  }

  #runRecovery(key: string, work: () => Promise<void>): Promise<void> {
    this.#plans.get(key)?.cancel();
    const recovery = work().finally(() => {
      if (this.#recoveryInFlight.get(key) === recovery) this.#recoveryInFlight.delete(key);
    });
    this.#recoveryInFlight.set(key, recovery);
    return recovery;
  }

  async #syncOnly(chatId: ChatId): Promise<void> {
    const { streams, loader } = this.session;
    if (streams.hasActiveSseConnection(chatId)) await loader.tryRefresh(chatId);
    else await this.syncMessagesFromServer(chatId);
  }

  async #recover(chatId: ChatId, knownStatus?: StreamStatus): Promise<void> {
    const { states, streams, account } = this.session;
    if (streams.hasActiveSseConnection(chatId)) return;
    states.setSSEState(chatId, 'checking');
    const status = knownStatus ?? (await fetchChatStreamStatus(chatId));
    // Another user may have signed in meanwhile.
    const current = this.session.account;
    if (streams.hasActiveSseConnection(chatId) || !current || current.userId !== account?.userId) return;
    if (status && !status.active) return this.syncMessagesFromServer(chatId);

    if (status?.partial_snapshot && status.active_message_id)
      this.applySnapshot(chatId, status.partial_snapshot);
    // The resumed stream may not repeat the frame that confirms the message.
    if (status?.active) void confirmWhenStored(this.session, chatId);
    const answerId = status ? status.active_message_id : states.getSSEState(chatId).currentMid;
    states.setSSEState(chatId, 'sse_resuming', answerId ?? null);
    void streams.startGlobalSSEStream({ chatId, ...current, isResume: true });
  }

  /** Merges the service's latest copy of a running answer (its snapshot) into the messages, unless they are newer. */
  applySnapshot(chatId: ChatId, snapshot: PartialSnapshot): void {
    const { eventIds, messages } = this.session;
    const { assistant_message_id: id, last_event_id: last } = snapshot;
    if (!id || !last) return;
    const received = eventIds.ofMessage(chatId, id);
    if (received && compareStreamEventIds(received, last) >= 0) return;
    messages.change(chatId, (list) => mergePartialSnapshotIntoMessages(list, snapshot, chatId));
    eventIds.storeEventId(chatId, last, id);
  }

  /**
   * Reads the stored messages and ends the turn. `refusal` is the error with which the service has refused the
   * message, if it has.
   */
  async syncMessagesFromServer(chatId: ChatId, refusal?: unknown): Promise<void> {
    const { states, loader, streams, turns, messages } = this.session;
    const turn = turns.get(chatId);
    /** The user has sent a new message meanwhile. */
    const isReplaced = () => streams.isOpen(chatId) || turns.get(chatId) !== turn;
    const answerId = messages.read(chatId).findLast(isRunning)?.id ?? states.getSSEState(chatId).currentMid;
    if (answerId !== null) loader.awaitStoredAnswer(chatId, answerId);
    states.setSSEState(chatId, 'syncing');
    try {
      await loader.refresh(chatId, { hasTurnEnded: true });
    } catch (error) {
      if (!isReplaced()) this.#handleFailedRead(chatId, error, refusal);
      return;
    }
    // If a late message arrives after all, its answer is streamed.
    if (refusal === undefined && turn?.stage === 'late' && (await arrivesLate(this.session, chatId, turn)))
      return this.#recover(chatId);
    if (!isReplaced()) this.#endTurn(chatId, turn, refusal);
  }

  /** Ends a turn whose end was not streamed, after its messages were read. */
  #endTurn(chatId: ChatId, turn: Turn | undefined, refusal: unknown): void {
    const { streams, messages } = this.session;
    this.resetRetries(chatId);
    if (turn) {
      // The answer may have been completed while disconnected; the user is notified all the same.
      const last = messages.read(chatId).at(-1);
      turn.hasAnswer ||= turn.sent !== null && last?.type === 'SYSTEM' && last.id !== turn.previousId;
    }
    streams.finishInterruptedTurn(chatId);
    const mayLackText = turn !== undefined && refusal === undefined;
    this.#readAgainLater(chatId, mayLackText);
    settleSend(this.session, chatId, turn, refusal);
  }

  /** Reads the messages again, because the service may have stored only a part of the answer so far. */
  #readAgainLater(chatId: ChatId, mayLackText: boolean): void {
    // The messages have just been read, so the first delay is left out.
    const delays = READ_DELAYS_MS.slice(1);
    // An awaited answer is read until it is complete, others once more: their length is unknown.
    const isAwaited = this.session.loader.awaitedAnswer(chatId) !== undefined;
    if (isAwaited) void refreshAfterTurn(this.session, chatId, delays);
    else if (mayLackText) void refreshAfterTurn(this.session, chatId, delays.slice(0, 1));
  }

  #handleFailedRead(chatId: ChatId, error: unknown, refusal: unknown): void {
    console.error('[StreamRecovery] DB sync failed for chat', chatId, error);
    const status = (error as { status?: number }).status ?? 0;
    if (refusal !== undefined || isPermanentRefusal(status)) this.#fail(chatId, refusal);
    else this.handleStreamLoss(chatId, status);
  }

  /** Gives up without having read the stored messages. */
  #fail(chatId: ChatId, refusal?: unknown): void {
    const { states, turns } = this.session;
    this.resetRetries(chatId);
    states.setSSEState(chatId, refusal === undefined ? 'failed' : 'idle');
    const turn = turns.get(chatId);
    // An earlier read may have replaced the local message by the service's copy, which proves that it has arrived.
    if (turn?.sent?.waitingMessageId) confirmIfStored(this.session, chatId);
    if (turn && !turn.isAccepted) failSend(this.session, chatId, turn, refusal);
  }
}
