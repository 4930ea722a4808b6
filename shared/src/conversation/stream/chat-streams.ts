import { emitCrossPlatformEvent } from '@/platform/events';
import { afterFirstScreen } from '@/platform/later-part';
import { onFirstUse } from '@/platform/on-first-use';
import type { ChatId, ChatMessage } from '../types';
import type { ChatSession } from '../chat-session';
import type { maybeNotifyChatComplete } from '../notices/completion-notice';
import type { StreamStartOptions } from '../stream-state';
import type { ChatStreamConnection } from './connection';
import { ALREADY_SHOWN, failSend, settleSend } from './settle-send';
import { buildStreamRequest } from './stream-request';
import type { Turn } from './turn';

/** A chat's place for its one stream; it is taken before the request can be made. */
interface Slot {
  connection?: ChatStreamConnection;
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

const answerReading = onFirstUse(() => import('./open-connection'));
afterFirstScreen(answerReading);

async function announce(...answer: Parameters<typeof maybeNotifyChatComplete>): Promise<void> {
  const notices = await import('../notices/completion-notice');
  await notices.maybeNotifyChatComplete(...answer);
}

export const STILL_ANSWERING = '当前对话还在回复，请稍后重试';

const isRunning = ({ thinking, isGenerating }: ChatMessage) => thinking || isGenerating;

/** At most one open stream a chat. What a replaced or stopped one still delivers is ignored. */
export class ChatStreamRegistry {
  readonly #slots = new Map<string, Slot>();
  /** Wishes to stop that are on their way: a question that overtook one would be ended by it. */
  readonly stops = new Map<string, Promise<unknown>>();

  constructor(private readonly session: ChatSession) {}

  isOpen = (chatId: ChatId): boolean => this.#slots.has(String(chatId));
  arrival = async (chatId: ChatId): Promise<void> => this.#slots.get(String(chatId))?.arrival;
  connection = (chatId: ChatId): ChatStreamConnection | undefined =>
    this.#slots.get(String(chatId))?.connection;

  /** The service has the request. */
  arrived = (chatId: ChatId): void => this.#slots.get(String(chatId))?.arrived();

  /** Whether an answer is arriving, or has been asked for. */
  hasActiveSseConnection(chatId: ChatId): boolean {
    return this.isOpen(chatId) && this.session.states.isBusy(chatId);
  }

  /** Whether the text of this answer is still being written here. */
  isWriting(chatId: ChatId, messageId: string): boolean {
    const connection = this.connection(chatId);
    return !!connection && !connection.hasEnded && String(connection.answerId) === messageId;
  }

  async startGlobalSSEStream(options: StreamStartOptions): Promise<void> {
    const { chatId, isResume = false, mode } = options;
    const { session } = this;
    const stop = isResume ? null : this.stops.get(String(chatId));
    if (isResume && this.hasActiveSseConnection(chatId)) {
      console.info('[SSE] Stream already active for chat', chatId, 'skip resume');
      return;
    }
    const isUnsure = session.turns.get(chatId)?.isOutcomeUnknown === true;
    const { slot, turn } = this.#takePlace(options);
    const answering = options.message_id ?? session.states.getSSEState(chatId).currentMid;
    const after =
      isResume && !options.forceFreshStream
        ? session.eventIds.resolveStoredEventId(chatId, answering)
        : undefined;
    console.info(
      '[SSE] Starting stream for chat',
      chatId,
      mode === 'replay' ? '(replay)' : isResume ? '(resume)' : '(new)',
    );
    // A stream that is resumed after a restart goes on in the messages that the device has kept.
    if (isResume) await session.reads.loadFromDevice(chatId);
    const request = await buildStreamRequest(options, after);
    const reading = await answerReading().catch((failure: unknown) => {
      console.error('[SSE] The reader of answers could not be loaded:', failure);
      return null;
    });
    const mayDisturb = !isResume && !options.opensChat && options.waitingMessageId && mode !== 'replay';
    const obstacle = mayDisturb ? await reading?.findObstacle(session, turn, chatId, isUnsure) : null;
    await stop;
    if (this.#slots.get(String(chatId)) !== slot) {
      console.info('[SSE] Stream start cancelled for chat', chatId);
      return;
    }
    if (reading && !obstacle) {
      slot.connection = reading.openConnection(session, turn, options, request, after);
      return;
    }
    this.release(chatId);
    if (!obstacle) return session.recovery.handleStreamLoss(chatId);
    if (obstacle.status) {
      // It waits in the composer.
      failSend(session, chatId, turn, { description: STILL_ANSWERING });
      session.turns.end(chatId);
    }
    void session.recovery.recoverChatStream(chatId, obstacle);
  }

  /** Ends what the chat was still busy with, and begins or goes on with the turn that the stream is for. */
  #takePlace(options: StreamStartOptions): { slot: Slot; turn: Turn } {
    const { chatId, isResume = false, mode } = options;
    const { session } = this;
    const earlier = this.connection(chatId);
    this.release(chatId);
    // Its answer was complete; the next question came faster than the goodbye.
    if (earlier?.hasEnded) this.finishTurn(chatId);
    if (!isResume) settleSend(session, chatId, session.turns.get(chatId), ALREADY_SHOWN);
    const slot = newSlot();
    this.#slots.set(String(chatId), slot);

    const messages = session.messages.read(chatId);
    const resumed = isResume ? session.turns.get(chatId) : undefined;
    const turn = resumed ?? session.turns.begin(chatId, isResume ? null : options, messages);
    if (!isResume) {
      session.recovery.resetRetries(chatId);
      session.snapshots.forgetPartialSnapshot(chatId);
      // A restart finds what was sent, and no question asked that has been answered.
      if (mode !== 'replay' && (options.waitingMessageId || options.resume_value)) session.save(chatId);
    }
    session.states.setSSEState(chatId, {
      isGenerating: true,
      isReconnecting: isResume,
      recoveryPhase: isResume ? 'sse_resuming' : 'idle',
    });
    return { slot, turn };
  }

  /** Closes the stream on this side only; the service goes on answering. */
  stopGlobalSSEStream(chatId: ChatId): void {
    const { recovery, snapshots, states, turns } = this.session;
    this.release(chatId);
    recovery.resetRetries(chatId);
    snapshots.forgetPartialSnapshot(chatId);
    settleSend(this.session, chatId, turns.get(chatId), ALREADY_SHOWN);
    turns.end(chatId);
    states.setIdle(chatId);
  }

  stopAll(): void {
    const { states } = this.session;
    for (const chatId of new Set([...this.#slots.keys(), ...states.busyChats()]))
      this.stopGlobalSSEStream(chatId);
  }

  /** The answer ended while no connection lasted: what its frames would have told other screens is read anew. */
  finishDisconnectedTurn(chatId: ChatId): void {
    if (this.session.turns.get(chatId)) {
      this.#announceEnd(chatId);
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    }
    this.finishTurn(chatId);
  }

  /** The answer is complete; the connection has still to say goodbye. */
  endTurn(chatId: ChatId, turn: Turn): void {
    this.#announceEnd(chatId);
    this.#completeReplay(chatId, turn);
    this.#settleMessages(chatId);
    this.session.states.setIdle(chatId);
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
