import { isPermanentRefusal } from '@/core/http/lost-response';
import { pause } from '@/platform/pause';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import { compareStreamEventIds } from '../messages/event-ids';
import { isUnsent } from '../messages/unsent-messages';
import { confirmSend, failSend, settleSend } from '../stream/settle-send';
import { mergePartialSnapshotIntoMessages } from './adopt-snapshot';
import { RetryPlan } from './retry-plan';
import { fetchChatStreamStatus, type StreamStatus } from './stream-status';

/** Waits before each attempt to read a finished answer. */
const READ_AGAIN_AFTER = [0, 3000, 10_000, 30_000];

/** Gets broken answers back, each chat on its own, later after each failure. */
export class StreamRecovery {
  readonly #recoveryInFlight = new Map<string, Promise<void>>();
  readonly #plans = new Map<string, RetryPlan>();
  /** By chat, who reads it again: whoever began earlier would end the wait for a later answer. */
  readonly #readers = new Map<string, symbol>();

  constructor(private readonly session: ChatSession) {}

  /** Whether somebody is already looking after this chat. */
  isRecovering = (chatId: ChatId): boolean =>
    this.#recoveryInFlight.has(String(chatId)) || this.#plans.get(String(chatId))?.isWaiting === true;

  /** Finds out whether the answer still runs, and resumes it or reads what is stored. One at a time for a chat. */
  recoverChatStream(
    chatId: ChatId,
    options: { syncOnly?: boolean | undefined; status?: StreamStatus | null } = {},
  ): Promise<void> {
    const key = String(chatId);
    const running = this.#recoveryInFlight.get(key);
    if (running) return running;
    if (!this.session.account) return Promise.resolve();
    return this.#once(key, () => this.#decide(chatId, options));
  }

  /** A stream ended without the end of an answer: unless the service knows better, the stored messages are all there is. */
  handleStreamEnd(chatId: ChatId): Promise<void> {
    return this.#once(String(chatId), async () => {
      const status = await fetchChatStreamStatus(chatId);
      if (this.session.streams.hasActiveSseConnection(chatId)) return;
      if (status?.active) this.handleStreamLoss(chatId);
      else await this.syncMessagesFromServer(chatId);
    });
  }

  /** After a turn: takes over what the service has stored, and tries again while that is out of reach or incomplete. */
  async refreshAfterTurn(chatId: ChatId, waits = READ_AGAIN_AFTER): Promise<void> {
    const { reads, states, account } = this.session;
    const reader = Symbol('reader');
    this.#readers.set(String(chatId), reader);
    for (const [attempt, delay] of waits.entries()) {
      await pause(delay);
      // The next answer runs, be it that its line has just broken.
      if (states.isBusy(chatId) || this.session.account?.userId !== account?.userId) return;
      if (this.#readers.get(String(chatId)) !== reader) return;
      if (attempt === waits.length - 1) reads.stopAwaitingStoredAnswer(chatId);
      const isRead = await reads.refresh(chatId, { turnOver: true, onlyLastPage: true }).then(
        () => !reads.isAwaitingStoredAnswer(chatId),
        () => false,
      );
      if (isRead) return;
    }
  }

  /** The stream is gone before its answer was complete; `status` is that of a refusal, 0 for a broken connection. */
  handleStreamLoss(chatId: ChatId, status = 0): void {
    const { states, turns } = this.session;
    const key = String(chatId);
    const plan = this.#plans.get(key) ?? new RetryPlan();
    this.#plans.set(key, plan);
    const turn = turns.get(chatId);
    if (!plan.recordFailure(status, turn?.isAccepted === false)) {
      this.#giveUp(chatId);
      return;
    }
    states.setSSEState(chatId, { isGenerating: true, isReconnecting: true });
    plan.schedule(() => void this.recoverChatStream(chatId));
  }

  /** Whenever something new arrives, too: the next break starts counting afresh. */
  resetRetries(chatId: ChatId): void {
    this.#plans.get(String(chatId))?.cancel();
    this.#plans.delete(String(chatId));
  }

  /** The network or the account is back: no reason to wait longer. */
  resumeAll(): void {
    const { states, streams } = this.session;
    for (const chatId of states.busyChats()) if (!streams.isOpen(chatId)) void this.recoverChatStream(chatId);
  }

  clear(): void {
    for (const plan of this.#plans.values()) plan.cancel();
    this.#plans.clear();
    this.#recoveryInFlight.clear();
  }

  /** Reads the stored messages and ends the turn with them. */
  async syncMessagesFromServer(chatId: ChatId, refusal?: unknown): Promise<void> {
    const { states, reads, snapshots, streams, turns, messages } = this.session;
    const turn = turns.get(chatId);
    const broken = messages.read(chatId).findLast(({ thinking, isGenerating }) => thinking || isGenerating);
    const answered = broken?.id ?? states.getSSEState(chatId).currentMid;
    if (answered !== null) reads.awaitStoredAnswer(chatId, answered);
    states.setSSEState(chatId, { recoveryPhase: 'syncing', isReconnecting: true });
    try {
      await reads.refresh(chatId, { turnOver: true });
    } catch (error) {
      if (streams.isOpen(chatId) || turns.get(chatId) !== turn) return;
      console.error('[StreamRecovery] DB sync failed for chat', chatId, error);
      const status = (error as { status?: number }).status ?? 0;
      if (refusal !== undefined || isPermanentRefusal(status)) this.#giveUp(chatId, refusal);
      else this.handleStreamLoss(chatId, status);
      return;
    }
    // The user may have sent something new while the messages were being read.
    if (streams.isOpen(chatId) || turns.get(chatId) !== turn) return;
    snapshots.forgetPartialSnapshot(chatId);
    this.resetRetries(chatId);
    if (turn) {
      turn.isOutcomeUnknown = false;
      // The answer may have been written while nobody listened; its end is news all the same.
      const last = this.session.messages.read(chatId).at(-1);
      turn.hasAnswer ||= turn.sent !== null && last?.type === 'SYSTEM' && last.id !== turn.previousId;
    }
    streams.finishDisconnectedTurn(chatId);
    const [, soon = 0, ...later] = READ_AGAIN_AFTER;
    if (reads.isAwaitingStoredAnswer(chatId)) void this.refreshAfterTurn(chatId, [soon, ...later]);
    // Nobody has heard the answer's end, to tell whether this is all of it.
    else if (turn && refusal === undefined) void this.refreshAfterTurn(chatId, [soon]);
    settleSend(this.session, chatId, turn, refusal);
  }

  /** Puts the newest snapshot of a running answer into the messages, unless they are further on. */
  applyRememberedSnapshot(chatId: ChatId): void {
    const { snapshots, eventIds, messages } = this.session;
    const snapshot = snapshots.peekRememberedPartialSnapshot(chatId);
    const { assistant_message_id: id, last_event_id: last } = snapshot ?? {};
    if (!snapshot || !id || !last) return;
    const held = eventIds.ofMessage(chatId, id);
    if (held && compareStreamEventIds(held, last) >= 0) return;
    messages.change(chatId, (list) => mergePartialSnapshotIntoMessages(list, snapshot, chatId));
    eventIds.storeEventId(chatId, last, id);
  }

  async #decide(
    chatId: ChatId,
    { syncOnly, status: known }: { syncOnly?: boolean | undefined; status?: StreamStatus | null },
  ): Promise<void> {
    const { states, streams, snapshots, account } = this.session;
    if (streams.hasActiveSseConnection(chatId)) {
      if (syncOnly) await this.session.reads.refresh(chatId).catch(() => undefined);
      return;
    }
    states.setSSEState(chatId, { recoveryPhase: 'checking', isReconnecting: true });
    if (syncOnly) return this.syncMessagesFromServer(chatId);
    const status = known ?? (await fetchChatStreamStatus(chatId));
    // Somebody else may have signed in meanwhile, whom this chat does not concern.
    const now = this.session.account;
    if (streams.hasActiveSseConnection(chatId) || !now || now.userId !== account?.userId) return;
    if (status && !status.active) return this.syncMessagesFromServer(chatId);

    if (status?.partial_snapshot && status.active_message_id) {
      snapshots.rememberPartialSnapshot(chatId, status.partial_snapshot);
      this.applyRememberedSnapshot(chatId);
    }
    // The stream goes on behind the frame that would have confirmed the question.
    if (status?.active) void this.#confirmQuestion(chatId);
    states.setSSEState(chatId, {
      recoveryPhase: 'sse_resuming',
      isGenerating: true,
      isReconnecting: true,
      ...(status ? { currentMid: status.active_message_id ?? null } : {}),
    });
    void streams.startGlobalSSEStream({ chatId, message: '', ...now, isResume: true });
  }

  /** Whether what runs there answers the question from here, only the stored messages tell. */
  async #confirmQuestion(chatId: ChatId): Promise<void> {
    const { turns, reads, messages } = this.session;
    const turn = turns.get(chatId);
    for (const delay of READ_AGAIN_AFTER) {
      await pause(delay);
      if (turns.get(chatId) !== turn) return;
      const isUnconfirmed = messages.read(chatId).some(isUnsent);
      const isRead = !isUnconfirmed || (await reads.refresh(chatId).then(Boolean, () => false));
      if (isRead) return confirmSend(this.session, chatId);
    }
  }

  #once(key: string, work: () => Promise<void>): Promise<void> {
    this.#plans.get(key)?.cancel();
    const recovery = work().finally(() => {
      if (this.#recoveryInFlight.get(key) === recovery) this.#recoveryInFlight.delete(key);
    });
    this.#recoveryInFlight.set(key, recovery);
    return recovery;
  }

  #giveUp(chatId: ChatId, refusal?: unknown): void {
    const { states, turns } = this.session;
    this.resetRetries(chatId);
    states.setSSEState(chatId, { isGenerating: false, isReconnecting: false, recoveryPhase: 'failed' });
    const turn = turns.get(chatId);
    if (!turn) return;
    turn.isOutcomeUnknown = refusal === undefined;
    if (!turn.isAccepted) {
      // Not `settleSend`: the stored messages could not be read, and those here hold only what was written here.
      failSend(this.session, chatId, turn, refusal);
    }
  }
}
