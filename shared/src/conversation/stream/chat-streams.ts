import { showGlobalErrorNotice } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { afterFirstScreen } from '@/platform/later-part';
import { onFirstUse } from '@/platform/on-first-use';
import type { ChatId, ChatMessage } from '../types';
import type { ChatSession } from '../chat-session';
import { compareStreamEventIds } from '../messages/event-ids';
import { findLastMessage, replaceAt } from '../messages/find-message';
import type { notifyChatComplete } from '../notices/completion-notice';
import { isLastingRefusal } from '../recovery/retry-plan';
import { fetchChatStreamStatus } from '../recovery/stream-status';
import type { StreamStartOptions } from '../stream-state';
import type { ConnectionOutcome, StreamConnection } from './connection';
import type { RawFrame } from './frame';
import { NON_RETRIABLE_SSE_ERROR_CODES, readRefusal, REFUSAL_NOTICES } from './refusal';
import { ALREADY_TOLD, settleSend } from './settle-send';
import { buildStreamRequest } from './stream-request';
import type { Turn } from './turn';

/** A chat's place for its one stream; it is taken before the request can be made. */
interface Slot {
  connection?: StreamConnection;
  /** Over once the service has the request, or will not get it. */
  arrival: Promise<void>;
  arrived(): void;
}
function newSlot(): Slot {
  let arrived!: () => void;
  const arrival = new Promise<void>((done) => {
    arrived = done;
  });
  return { arrival, arrived };
}

const answerReading = onFirstUse(() => import('./connection'));
afterFirstScreen(answerReading);

async function announce(...answer: Parameters<typeof notifyChatComplete>): Promise<void> {
  const notices = await import('../notices/completion-notice');
  await notices.notifyChatComplete(...answer);
}

/** Reasons for which the service ends a connection, but not the answer. */
const GOES_ON = new Set(['server_draining', 'stream_max_lifetime']);

const isRunning = ({ thinking, isGenerating }: ChatMessage) => thinking || isGenerating;

/** At most one open stream a chat. What a replaced or stopped one still delivers is ignored. */
export class ChatStreams implements ConnectionOutcome {
  readonly #slots = new Map<string, Slot>();

  constructor(private readonly session: ChatSession) {}

  isOpen = (chatId: ChatId): boolean => this.#slots.has(String(chatId));
  arrival = async (chatId: ChatId): Promise<void> => this.#slots.get(String(chatId))?.arrival;
  connection = (chatId: ChatId): StreamConnection | undefined => this.#slots.get(String(chatId))?.connection;

  /** Whether an answer is arriving, or has been asked for. */
  isReceiving(chatId: ChatId): boolean {
    return this.isOpen(chatId) && this.session.states.isBusy(chatId);
  }

  /** Whether the text of this answer is still being written here. */
  isWriting(chatId: ChatId, messageId: string): boolean {
    const connection = this.connection(chatId);
    return !!connection && !connection.hasEnded && String(connection.answerId) === messageId;
  }

  async start(options: StreamStartOptions): Promise<void> {
    const { chatId, isResume = false, mode } = options;
    const { session } = this;
    if (isResume && this.isReceiving(chatId)) {
      console.info('[SSE] Stream already active for chat', chatId, 'skip resume');
      return;
    }
    const earlier = this.connection(chatId);
    this.release(chatId);
    // Its answer was complete; the next question came faster than the goodbye.
    if (earlier?.hasEnded) this.finishTurn(chatId);
    if (!isResume) settleSend(session, chatId, session.turns.get(chatId), ALREADY_TOLD);
    const slot = newSlot();
    this.#slots.set(String(chatId), slot);

    const messages = session.messages.read(chatId);
    const resumed = isResume ? session.turns.get(chatId) : undefined;
    const turn = resumed ?? session.turns.begin(chatId, isResume ? null : options, messages);
    if (!isResume) {
      session.recovery.forget(chatId);
      session.snapshots.delete(String(chatId));
      // A restart finds what was sent, and no question asked that has been answered.
      if (mode !== 'replay' && (options.waitingMessageId || options.resume_value)) session.save(chatId);
    }
    session.states.set(chatId, {
      isGenerating: true,
      isReconnecting: isResume,
      recoveryPhase: isResume ? 'sse_resuming' : 'idle',
    });

    const answering = options.message_id ?? session.states.get(chatId).currentMid;
    const after =
      isResume && !options.forceFreshStream ? session.eventIds.resolve(chatId, answering) : undefined;
    console.info(
      '[SSE] Starting stream for chat',
      chatId,
      mode === 'replay' ? '(replay)' : isResume ? '(resume)' : '(new)',
    );
    // A stream that is resumed after a restart goes on in the messages that the device has kept.
    if (isResume) await session.reads.readDevice(chatId);
    const request = await buildStreamRequest(options, after);
    const reading = await answerReading().catch((failure: unknown) => {
      console.error('[SSE] The reader of answers could not be loaded:', failure);
      return null;
    });
    if (this.#slots.get(String(chatId)) !== slot) {
      console.info('[SSE] Stream start cancelled for chat', chatId);
      return;
    }
    if (reading) {
      slot.connection = new reading.StreamConnection(session, turn, options, request, after, this);
    } else {
      this.release(chatId);
      session.recovery.lost(chatId);
    }
  }

  /** Closes the stream on this side only; the service goes on answering. */
  stop(chatId: ChatId): void {
    const { recovery, snapshots, states, turns } = this.session;
    this.release(chatId);
    recovery.forget(chatId);
    snapshots.delete(String(chatId));
    settleSend(this.session, chatId, turns.get(chatId), ALREADY_TOLD);
    turns.end(chatId);
    states.setIdle(chatId);
  }

  stopAll(): void {
    const { states } = this.session;
    for (const chatId of new Set([...this.#slots.keys(), ...states.busyChats()])) this.stop(chatId);
  }

  opened({ chatId, options }: StreamConnection): void {
    console.info('[SSE] Connection opened for chat', chatId);
    this.#slots.get(String(chatId))?.arrived();
    if (options.isResume)
      this.session.states.set(chatId, { isReconnecting: false, recoveryPhase: 'sse_resuming' });
  }

  done(connection: StreamConnection, frame: RawFrame): void {
    const { chatId } = connection;
    const { session } = this;
    console.info('[SSE] Stream done for chat', chatId);
    if (frame.reason === 'no_active_stream' || frame.stream_active === false) {
      // Nothing to wait for on this connection; the recovery asks whether the answer runs elsewhere.
      this.release(chatId);
      if (!session.account) session.states.setIdle(chatId);
      else void session.recovery.settle(chatId);
      return;
    }
    connection.hasEnded = true;
    this.#noteOutcome(connection, frame);
    session.snapshots.delete(String(chatId));
    this.#announceEnd(chatId);
    this.#completeReplay(chatId, connection.turn);
    this.#settleMessages(chatId);
    session.states.setIdle(chatId);
    session.save(chatId);
    if (!session.account) return;
    if (connection.answerId !== null) session.reads.awaitCopy(chatId, connection.answerId);
    void session.recovery.readAgain(chatId);
  }

  closed(connection: StreamConnection, reason: string | undefined): void {
    const { chatId, hasEnded } = connection;
    this.release(chatId);
    if (!hasEnded && reason && GOES_ON.has(reason)) {
      this.session.recovery.lost(chatId);
      return;
    }
    if (hasEnded || !this.session.account) this.finishTurn(chatId);
    else void this.session.recovery.settle(chatId);
  }

  failed(connection: StreamConnection, status: number, answer: string): void {
    const { chatId, hasEnded } = connection;
    const { recovery, states, account } = this.session;
    this.release(chatId);
    if (hasEnded) {
      this.finishTurn(chatId);
      return;
    }
    console.error('[SSE] Connection error for chat', chatId, status);
    const { code, text } = readRefusal(answer);
    const isFinal = code !== null && NON_RETRIABLE_SSE_ERROR_CODES.has(code);
    if (!isFinal && !isLastingRefusal(status)) {
      recovery.lost(chatId, status);
      return;
    }
    const notice = code === null ? undefined : REFUSAL_NOTICES.get(code);
    const refusal = { code, description: text, error: text };
    if (notice) showGlobalErrorNotice(refusal, { fallback: notice });
    // The stored messages bring back the question that could not be answered.
    if (account) void recovery.sync(chatId, isFinal ? ALREADY_TOLD : refusal);
    else states.setIdle(chatId);
  }

  /** Quiet while it thinks, or dead without anybody noticing: the service knows. */
  silent(connection: StreamConnection): void {
    const { chatId } = connection;
    connection.keepWaiting();
    void fetchChatStreamStatus(chatId).then((status) => {
      if (this.connection(chatId) !== connection) return;
      const [newest, held] = [status?.last_event_id, connection.lastEventId];
      const isBehind = !!newest && (!held || compareStreamEventIds(newest, held) > 0);
      if (status?.active && !isBehind) return;
      this.release(chatId);
      if (connection.hasEnded) this.finishTurn(chatId);
      else this.session.recovery.lost(chatId);
    });
  }

  /** The answer ended while no connection lasted: what its frames would have told other screens is read anew. */
  finishUnheardTurn(chatId: ChatId): void {
    if (this.session.turns.get(chatId)) {
      this.#announceEnd(chatId);
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    }
    this.finishTurn(chatId);
  }

  /** Nothing of this turn will come any more. */
  finishTurn(chatId: ChatId): void {
    const { states, turns, messages } = this.session;
    const turn = turns.get(chatId);
    turns.end(chatId);
    if (turn) this.#completeReplay(chatId, turn);
    this.#settleMessages(chatId);
    states.setIdle(chatId);
    emitCrossPlatformEvent('credit_done', {});
    if (turn?.hasAnswer) void announce(chatId, messages.read(chatId), turn.title);
  }

  /** Ends the connection and keeps what it has brought; the state is left to the caller. */
  release(chatId: ChatId): void {
    const slot = this.#slots.get(String(chatId));
    // Flushed while it still counts, so that its last text finds its way into the messages.
    slot?.connection?.close();
    slot?.arrived();
    if (this.#slots.get(String(chatId)) === slot) this.#slots.delete(String(chatId));
  }

  #announceEnd(chatId: ChatId): void {
    emitCrossPlatformEvent('background_check_quota_refresh', {});
    emitCrossPlatformEvent('chat:streamDone', { chatId: Number(chatId) });
  }

  #noteOutcome({ chatId, answerId }: StreamConnection, frame: RawFrame): void {
    const { intent, kb_used } = frame;
    const id = frame.mid ?? frame.message_id ?? answerId;
    const outcome: Partial<ChatMessage> = {
      ...(Array.isArray(intent) ? { intent } : {}),
      ...(typeof kb_used === 'boolean' ? { kb_used } : {}),
    };
    if (id === null || !Object.keys(outcome).length) return;
    this.session.messages.change(chatId, (messages) =>
      replaceAt(messages, findLastMessage(messages, id), (message) => ({ ...message, ...outcome })),
    );
  }

  #settleMessages(chatId: ChatId): void {
    this.session.messages.change(chatId, (messages) =>
      messages.some(isRunning)
        ? messages.map((message) =>
            isRunning(message) ? { ...message, thinking: false, isGenerating: false } : message,
          )
        : messages,
    );
  }

  /** Once, however the replay came to its end: the tour waits for it. */
  #completeReplay(chatId: ChatId, turn: Turn): void {
    if (turn.sent?.mode !== 'replay' || turn.isReplayed) return;
    turn.isReplayed = true;
    emitCrossPlatformEvent('chat:onboardingReplayComplete', { chatId: Number(chatId) });
  }
}
