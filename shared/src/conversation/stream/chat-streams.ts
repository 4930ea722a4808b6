import { emitCrossPlatformEvent } from '@/platform/events';
import { emptyChats } from '@/navigation/create-chat';
import { onFirstUse } from '@/platform/on-first-use';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import type { maybeNotifyChatComplete } from '../notices/completion-notice';
import { isRunning } from '../messages/find-message';
import { markFirst } from '../messages/unsent-messages';
import type { StreamStartOptions } from '../stream-state';
import type { ChatStreamConnection } from './connection';
import { ALREADY_SHOWN, failSend, settleSend } from './settle-send';
import { buildStreamRequest } from './stream-request';
import type { Turn } from './turn';

/** The entry of a chat's only stream, created before its request is sent. */
interface Slot {
  connection?: ChatStreamConnection;
  /** Resolves once the service has received the request, or will not receive it. */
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

/** Loads what only chats with an answer need. */
export const loadConnectionModule = onFirstUse(() => import('./open-connection'));

async function notifyComplete(...answer: Parameters<typeof maybeNotifyChatComplete>): Promise<void> {
  const notices = await import('../notices/completion-notice');
  await notices.maybeNotifyChatComplete(...answer);
}

export const STILL_ANSWERING = '当前对话还在回复，请稍后重试';

/** Manages the streams, at most one per chat. Data of replaced or stopped streams is ignored. */
export class ChatStreamRegistry {
  readonly #slots = new Map<string, Slot>();
  /** Pending stop requests. The next message waits for them, or they would end its answer. */
  readonly pendingStops = new Map<string, Promise<unknown>>();

  constructor(private readonly session: ChatSession) {}

  /** Whether the chat has a stream; its answer may be complete already. */
  isOpen = (chatId: ChatId): boolean => this.#slots.has(String(chatId));
  arrival = async (chatId: ChatId): Promise<void> => this.#slots.get(String(chatId))?.arrival;
  connection = (chatId: ChatId): ChatStreamConnection | undefined =>
    this.#slots.get(String(chatId))?.connection;

  /** Marks the request as received by the service. */
  arrived = (chatId: ChatId): void => this.#slots.get(String(chatId))?.arrived();

  /** Whether an answer is being streamed or has been requested. */
  hasActiveSseConnection(chatId: ChatId): boolean {
    return this.isOpen(chatId) && this.session.states.isBusy(chatId);
  }

  /** Whether this answer's text is still being streamed. */
  isWriting(chatId: ChatId, messageId: string): boolean {
    const connection = this.connection(chatId);
    return !!connection && !connection.hasEnded && String(connection.answerId) === messageId;
  }

  async startGlobalSSEStream(options: StreamStartOptions): Promise<void> {
    const { chatId, isResume = false, mode } = options;
    const { session } = this;
    const stop = isResume ? null : this.pendingStops.get(String(chatId));
    if (isResume && this.hasActiveSseConnection(chatId)) {
      console.info('[SSE] Stream already active for chat', chatId, 'skip resume');
      return;
    }
    const isOutcomeUnknown = session.states.isOutcomeUnknown(chatId);
    const { slot, turn } = this.#reserveSlot(options);
    const answerId = options.message_id ?? session.states.getSSEState(chatId).currentMid;
    const lastEventId =
      isResume && !options.forceFreshStream
        ? session.eventIds.resolveStoredEventId(chatId, answerId)
        : undefined;
    console.info(
      '[SSE] Starting stream for chat',
      chatId,
      mode === 'replay' ? '(replay)' : isResume ? '(resume)' : '(new)',
    );
    // After a restart, a resumed stream continues in the messages stored on the device.
    if (isResume) await session.loader.loadFromDevice(chatId);
    const request = await buildStreamRequest(options, lastEventId);
    const connectionModule = await loadConnectionModule().catch((error: unknown) => {
      console.error('[SSE] The connection module could not be loaded:', error);
      return null;
    });
    const needsCheck = !isResume && options.waitingMessageId && mode !== 'replay';
    const check =
      needsCheck && connectionModule
        ? await connectionModule.checkBeforeSending(session, turn, chatId, isOutcomeUnknown)
        : 'send';
    await stop;
    if (this.#slots.get(String(chatId)) !== slot) {
      console.info('[SSE] Stream start cancelled for chat', chatId);
      return;
    }
    if (connectionModule && check === 'send') {
      slot.connection = connectionModule.openConnection(session, turn, options, request, lastEventId);
      return;
    }
    this.release(chatId);
    if (check === 'send') return session.recovery.handleStreamLoss(chatId);
    if (check === 'alreadyReceived') {
      void session.recovery.recoverChatStream(chatId);
      return;
    }
    // The message stays in the composer.
    failSend(session, chatId, turn, { description: STILL_ANSWERING });
    session.turns.end(chatId);
    void session.recovery.recoverChatStream(chatId, { status: check.otherAnswer });
  }

  /** Ends the chat's previous stream and starts or continues the turn of the new one. */
  #reserveSlot(options: StreamStartOptions): { slot: Slot; turn: Turn } {
    const { chatId, isResume = false, mode } = options;
    const { session } = this;
    this.release(chatId);
    // The previous answer was complete, but its connection had not closed yet.
    if (session.turns.get(chatId)?.stage === 'ended') this.finishTurn(chatId);
    if (!isResume) settleSend(session, chatId, session.turns.get(chatId), ALREADY_SHOWN);
    const slot = newSlot();
    this.#slots.set(String(chatId), slot);

    if (!isResume && (emptyChats.delete(String(chatId)) || options.opensChat))
      markFirst(session.messages, chatId);
    const messages = session.messages.read(chatId);
    const resumed = isResume ? session.turns.get(chatId) : undefined;
    const turn = resumed ?? session.turns.begin(chatId, isResume ? null : options, messages);
    if (!isResume) {
      session.recovery.resetRetries(chatId);
      // Saved so that a restart restores the message, and does not ask an answered question again.
      if (mode !== 'replay' && (options.waitingMessageId || options.resume_value)) session.save(chatId);
    }
    session.states.setSSEState(chatId, isResume ? 'sse_resuming' : 'answering');
    return { slot, turn };
  }

  /** Closes the stream locally; the service continues the answer. */
  stopGlobalSSEStream(chatId: ChatId): void {
    const { recovery, states, turns } = this.session;
    this.release(chatId);
    recovery.resetRetries(chatId);
    settleSend(this.session, chatId, turns.get(chatId), ALREADY_SHOWN);
    turns.end(chatId);
    states.setIdle(chatId);
  }

  stopAll(): void {
    const { states } = this.session;
    for (const chatId of new Set([...this.#slots.keys(), ...states.busyChats()]))
      this.stopGlobalSSEStream(chatId);
  }

  /**
   * Finishes a turn whose end was not streamed, and triggers the updates that its frames would have
   * triggered.
   */
  finishDisconnectedTurn(chatId: ChatId): void {
    if (this.session.turns.get(chatId)) {
      this.#emitEnd(chatId);
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    }
    this.finishTurn(chatId);
  }

  /** Handles the end of the answer; the connection is still open. */
  endTurn(chatId: ChatId, turn: Turn): void {
    this.#emitEnd(chatId);
    this.#complete(chatId, turn);
    turn.stage = 'ended';
  }

  /** Finishes a turn after its connection has closed. */
  finishTurn(chatId: ChatId): void {
    const { turns, messages } = this.session;
    const turn = turns.get(chatId);
    turns.end(chatId);
    this.#complete(chatId, turn);
    emitCrossPlatformEvent('credit_done', {});
    if (turn?.hasAnswer) void notifyComplete(chatId, messages.read(chatId), turn.title);
  }

  /** Closes the connection and keeps the received text. Does not change the state. */
  release(chatId: ChatId): void {
    const slot = this.#slots.get(String(chatId));
    // Closed before the slot is removed, so that its last text is still applied.
    slot?.connection?.close();
    slot?.arrived();
    if (this.#slots.get(String(chatId)) === slot) this.#slots.delete(String(chatId));
  }

  #emitEnd(chatId: ChatId): void {
    emitCrossPlatformEvent('background_check_quota_refresh', {});
    emitCrossPlatformEvent('chat:streamDone', { chatId: Number(chatId) });
  }

  /** Marks the answer as complete, also if its end was not streamed. */
  #complete(chatId: ChatId, turn: Turn | undefined): void {
    // The tour waits for the end of its replay.
    if (turn?.sent?.mode === 'replay' && turn.stage !== 'ended')
      emitCrossPlatformEvent('chat:onboardingReplayComplete', { chatId: Number(chatId) });
    this.session.messages.change(chatId, (messages) =>
      messages.some(isRunning)
        ? messages.map((message) =>
            isRunning(message) ? { ...message, thinking: false, isGenerating: false } : message,
          )
        : messages,
    );
    this.session.states.setIdle(chatId);
  }
}
