import { emitCrossPlatformEvent } from '@/platform/events';
import { emptyChats } from '@/navigation/create-chat';
import { onFirstUse } from '@/platform/on-first-use';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import type { maybeNotifyChatComplete } from '../notices/completion-notice';
import { isRunning } from '../messages/find-message';
import { markFirst, markOptions, markPlace, wasSentBefore } from '../messages/unsent-messages';
import type { StreamStartOptions } from '../stream-state';
import type { ChatStreamConnection } from './connection';
import { NO_NOTICE, settleSend } from './settle-send';
import type { Turn } from './turn';

/** A chat's only stream, from before its request is sent until its connection is closed. */
export interface ChatStream {
  readonly options: StreamStartOptions;
  readonly turn: Turn;
  /** The last frame received earlier; the stream continues after it. */
  readonly lastEventId: string | undefined;
  connection?: ChatStreamConnection;
  /** Resolves once the service has received the request, or will not receive it. */
  readonly arrival: Promise<void>;
  readonly markArrived: () => void;
}

/** Loads the code that sends messages and streams answers. */
export const loadConnectionModule = onFirstUse(() => import('./connection-module'));

async function notifyComplete(...answer: Parameters<typeof maybeNotifyChatComplete>): Promise<void> {
  const notices = await import('../notices/completion-notice');
  await notices.maybeNotifyChatComplete(...answer);
}

/** Manages the streams, at most one per chat. Data of replaced or stopped streams is ignored. */
export class ChatStreamRegistry {
  readonly #streams = new Map<string, ChatStream>();
  /** The last stop request of each chat. The next message waits for it, or it would end that message's answer. */
  readonly stopRequests = new Map<string, Promise<unknown>>();

  constructor(private readonly session: ChatSession) {}

  /** Whether this stream was neither stopped nor replaced. */
  isCurrent = (stream: ChatStream): boolean => this.#streams.get(String(stream.options.chatId)) === stream;
  /** Whether the chat has a stream; its answer may be complete already. */
  isOpen = (chatId: ChatId): boolean => this.#streams.has(String(chatId));
  whenArrived = async (chatId: ChatId): Promise<void> => this.#streams.get(String(chatId))?.arrival;
  connection = (chatId: ChatId): ChatStreamConnection | undefined =>
    this.#streams.get(String(chatId))?.connection;

  /** Marks the request as received by the service. */
  markArrived = (chatId: ChatId): void => this.#streams.get(String(chatId))?.markArrived();

  /** Whether an answer is being streamed or has been requested. */
  hasActiveSseConnection(chatId: ChatId): boolean {
    return this.isOpen(chatId) && this.session.states.isBusy(chatId);
  }

  /** Whether this answer's text is still being streamed. */
  isWriting(chatId: ChatId, messageId: string): boolean {
    const connection = this.connection(chatId);
    return !!connection && !connection.hasEnded && String(connection.answerId) === messageId;
  }

  /** Sends a message and streams its answer, or continues the stream of a running answer (`isResume`). */
  startGlobalSSEStream = (options: StreamStartOptions): Promise<void> =>
    options.isResume ? this.#resume(options) : this.#send(options);

  async #send(options: StreamStartOptions): Promise<void> {
    const { chatId, mode, opensChat, resume_value, waitingMessageId } = options;
    const { session } = this;
    const { loader, messages, recovery, states, turns } = session;
    const before = {
      stop: this.stopRequests.get(String(chatId)),
      isOutcomeUnknown:
        states.isOutcomeUnknown(chatId) ||
        // The page was loaded again after the message had failed.
        (wasSentBefore(messages, chatId, waitingMessageId) && !loader.isCurrent(chatId)),
    };
    this.#closePrevious(chatId);
    const previousTurn = turns.get(chatId);
    settleSend(session, chatId, previousTurn, NO_NOTICE);
    // Stores the message's place in the chat. If its response is lost, the service's copy is found by it.
    const isFirstMessage = emptyChats.delete(String(chatId)) || opensChat;
    if (isFirstMessage) markFirst(messages, chatId);
    else if (waitingMessageId) markPlace(messages, chatId, waitingMessageId);
    if (waitingMessageId) markOptions(messages, chatId, waitingMessageId, options);
    const stream = this.#reserve(options, turns.begin(chatId, options, messages.read(chatId)));
    recovery.resetRetries(chatId);
    // Saved so that a restart restores the message, and does not ask an answered question again.
    if (mode !== 'replay' && (waitingMessageId || resume_value)) session.save(chatId);
    states.setSSEState(chatId, 'answering');
    const loaded = await this.#loadModuleFor(stream);
    await loaded?.sendMessage(session, stream, before);
  }

  async #resume(options: StreamStartOptions): Promise<void> {
    const { chatId, forceFreshStream } = options;
    const { eventIds, loader, messages, states, turns } = this.session;
    if (this.hasActiveSseConnection(chatId)) {
      console.info('[SSE] Stream already active for chat', chatId, 'skip resume');
      return;
    }
    this.#closePrevious(chatId);
    const turn = turns.get(chatId) ?? turns.begin(chatId, null, messages.read(chatId));
    const lastEventId = forceFreshStream ? undefined : eventIds.resolveStoredEventId(chatId);
    const stream = this.#reserve(options, turn, lastEventId);
    states.setSSEState(chatId, 'sse_resuming');
    // After a restart, the stream continues in the messages stored on the device.
    await loader.loadFromDevice(chatId);
    const loaded = await this.#loadModuleFor(stream);
    await loaded?.openConnection(this.session, stream);
  }

  #closePrevious(chatId: ChatId): void {
    this.close(chatId);
    // The previous answer was complete, but its connection had not closed yet.
    if (this.session.turns.get(chatId)?.stage === 'ended') this.finishTurn(chatId);
  }

  #reserve(options: StreamStartOptions, turn: Turn, lastEventId?: string): ChatStream {
    const { chatId, isResume, mode } = options;
    const kind = mode === 'replay' ? '(replay)' : isResume ? '(resume)' : '(new)';
    console.info('[SSE] Starting stream for chat', chatId, kind);
    let markArrived!: () => void;
    const arrival = new Promise<void>((resolve) => {
      markArrived = resolve;
    });
    const stream = { options, turn, lastEventId, arrival, markArrived };
    this.#streams.set(String(chatId), stream);
    return stream;
  }

  /** If the module cannot be loaded, the stream counts as broken. */
  async #loadModuleFor(stream: ChatStream) {
    const { chatId } = stream.options;
    const loaded = await loadConnectionModule().catch((error: unknown) => {
      console.error('[SSE] The connection module could not be loaded:', error);
      return null;
    });
    if (!loaded && this.isCurrent(stream)) {
      this.close(chatId);
      this.session.recovery.handleStreamLoss(chatId);
    }
    return loaded;
  }

  /** Closes the stream locally; the service continues the answer. */
  stopGlobalSSEStream(chatId: ChatId): void {
    const { recovery, states, turns } = this.session;
    this.close(chatId);
    recovery.resetRetries(chatId);
    settleSend(this.session, chatId, turns.get(chatId), NO_NOTICE);
    turns.remove(chatId);
    states.setIdle(chatId);
  }

  /** Gives up the messages that are not under way yet. After a reload or the next sign-in, nobody need wait for them. */
  abandonUnsent(): void {
    for (const { options, connection, turn } of this.#streams.values()) {
      const { chatId, mode, waitingMessageId } = options;
      const isUnsent = !connection && turn.stage === 'sending' && waitingMessageId && mode !== 'replay';
      if (isUnsent) this.stopGlobalSSEStream(chatId);
    }
  }

  stopAll(): void {
    const { states } = this.session;
    for (const chatId of new Set([...this.#streams.keys(), ...states.busyChats()]))
      this.stopGlobalSSEStream(chatId);
  }

  /** Handles the end of an answer. Its connection is still open; `finishTurn` follows when it closes. */
  completeAnswer(chatId: ChatId, turn: Turn): void {
    this.#emitEnd(chatId);
    this.#markComplete(chatId, turn);
    turn.stage = 'ended';
  }

  /** Finishes a turn after its connection has closed. */
  finishTurn(chatId: ChatId): void {
    const { turns, messages } = this.session;
    const turn = turns.get(chatId);
    turns.remove(chatId);
    this.#markComplete(chatId, turn);
    emitCrossPlatformEvent('credit_done', {});
    if (turn?.hasAnswer) void notifyComplete(chatId, messages.read(chatId), turn.title);
  }

  /** Finishes a turn whose end was not streamed, with the updates that its frames would have triggered. */
  finishInterruptedTurn(chatId: ChatId): void {
    if (this.session.turns.get(chatId)) {
      this.#emitEnd(chatId);
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    }
    this.finishTurn(chatId);
  }

  /** Closes the stream and keeps the received text. The turn and the chat's state stay, so the answer can be resumed. */
  close(chatId: ChatId): void {
    const stream = this.#streams.get(String(chatId));
    this.#streams.delete(String(chatId));
    stream?.connection?.close();
    stream?.markArrived();
  }

  #emitEnd(chatId: ChatId): void {
    emitCrossPlatformEvent('background_check_quota_refresh', {});
    emitCrossPlatformEvent('chat:streamDone', { chatId: Number(chatId) });
  }

  /** Ends the answer on the screen, also if its end was not streamed. */
  #markComplete(chatId: ChatId, turn: Turn | undefined): void {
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
