import { textOrEmpty } from '@/platform/read-value';
import type { ChatId, ChatMessage, MessageId } from '../types';
import type { ChatSession } from '../chat-session';
import { StreamReader, type StreamRequest } from '@/core/http/stream-reader';
import { compareStreamEventIds, newerEventId } from '../messages/event-ids';
import { sameId } from '../messages/chat-id';
import { findLastMessageIndex, replaceAt } from '../messages/find-message';
import { rememberChatTitle } from '@/navigation/chat-titles';
import type { StreamStartOptions } from '../stream-state';
import { applyFrame } from './apply-frame';
import type { ConnectionOutcome } from './connection-outcome';
import { emitFrameEvents } from './frame-events';
import {
  asMessage,
  asRecord,
  CONTENT_SSE_EVENT_TYPES,
  isChunk,
  parseFrame,
  type Frame,
  type StreamEvent,
} from './frame';
import { FrameQueue } from './frame-queue';
import { confirmIfStored } from './settle-send';
import type { Turn } from './turn';

const SILENCE_MS = 45_000;
const SHORT_SILENCE_MS = 3000;
const CHECK_INTERVAL_MS = 5000;

/** An open stream: applies its frames to the chat's messages and stores the last frame included in them. */
export class ChatStreamConnection {
  readonly chatId: ChatId;
  readonly #reader: StreamReader;
  readonly #queue = new FrameQueue((frames) => this.#apply(frames));
  readonly #seen = new Set<string>();
  readonly #watch: ReturnType<typeof setInterval>;
  /** The id of the streamed answer. */
  answerId: MessageId | null;
  lastEventId: string | undefined;

  constructor(
    private readonly session: ChatSession,
    readonly turn: Turn,
    readonly options: StreamStartOptions,
    request: StreamRequest,
    /** The messages already include all frames up to this one. */
    private readonly resumedAfter: string | undefined,
    private readonly outcome: ConnectionOutcome,
  ) {
    this.chatId = options.chatId;
    this.answerId = options.message_id ?? null;
    this.lastEventId = resumedAfter;
    this.#reader = new StreamReader(request, {
      open: () => outcome.opened(this),
      message: (data, eventId, name = 'message') => {
        if (name === 'message') this.#receive(data, eventId);
      },
      error: (status, text) => outcome.failed(this, status, text),
      exception: (message) => outcome.failed(this, 0, message),
      end: () => (this.hasEnded ? outcome.closed(this, undefined) : outcome.failed(this, 0, 'ended early')),
    });
    this.#watch = setInterval(() => {
      if (this.#reader.silence >= SILENCE_MS) void outcome.silent(this);
    }, CHECK_INTERVAL_MS);
  }

  /** The answer is complete, but the connection is still open. */
  get hasEnded(): boolean {
    return this.turn.stage === 'ended';
  }

  /** Restarts measuring the silence. */
  resetSilence(): void {
    this.#reader.resetSilence();
  }

  /** Checks after a shorter silence whether the connection is dead. Called when the stream should have ended. */
  async checkSilence(): Promise<void> {
    if (!this.hasEnded && this.#reader.silence >= SHORT_SILENCE_MS) await this.outcome.silent(this);
  }

  /** Closes the connection and applies the frames received so far. */
  close(): void {
    clearInterval(this.#watch);
    this.#reader.close();
    this.#queue.flush();
  }

  #receive(data: string, eventId: string | undefined): void {
    const raw = parseFrame(data);
    if (!raw) {
      console.error('[SSE] Error parsing event message:', data.length, 'characters');
      return;
    }
    if (raw.done || raw.close) {
      this.#queue.flush();
      this.#saveEventId(eventId, null);
      if (raw.done) this.outcome.done(this, raw);
      else this.outcome.closed(this, raw.reason);
      return;
    }
    if (this.#isRepeat(raw, eventId)) return;
    const frame = this.#addContext(raw, eventId);
    // The answer has ended: `ConnectionOutcome.done` loads the stored text, so late text is ignored.
    if (this.hasEnded && (isChunk(frame) || frame.type === 'response_message')) return;
    this.#updateTurn(frame);
    this.#updatePhase(frame);
    if (isChunk(frame)) {
      this.#queue.add(frame);
      return;
    }
    this.#queue.flush();
    this.#apply([frame]);
    if (frame.type !== 'query_message') return;
    confirmIfStored(this.session, this.chatId);
    // Saved so that the message is not shown as unsent after a restart.
    this.session.save(this.chatId);
  }

  /** Updates what is known of the message and its answer. */
  #updateTurn(frame: Frame): void {
    const { turn } = this;
    const { type, v, c_id } = frame;
    if (isContent(frame) && this.#provesAcceptance(frame)) turn.settle(true);
    if (type === 'f' || type === 'interrupt') turn.hasAnswer = true;
    if ((type === 'e' || type === 'violation') && turn.stage === 'sending') turn.stage = 'refused';
    if (type !== 'title' || !textOrEmpty(v)) return;
    turn.title = textOrEmpty(v);
    rememberChatTitle(c_id ?? this.chatId, textOrEmpty(v));
  }

  /** Updates whether the chat shows a running answer. */
  #updatePhase(frame: Frame): void {
    const { session, chatId, options } = this;
    const isLast = frame.type === 'stopped' || frame.type === 'e' || frame.type === 'violation';
    if (isContent(frame)) session.recovery.resetRetries(chatId);
    if (this.hasEnded || !(isContent(frame) || isLast)) return;
    const phase = isLast ? 'idle' : options.isResume ? 'resumed' : 'answering';
    session.states.setSSEState(chatId, phase, currentMidOf(frame));
  }

  /**
   * Whether a frame proves that the service has accepted the turn's message. A resumed stream may deliver the
   * answer to a message sent elsewhere. There only the continuation of an interrupted answer counts, because its
   * id is known.
   */
  #provesAcceptance({ target }: Frame): boolean {
    const continuedAnswerId = this.turn.sent?.message_id;
    return !this.options.isResume || (!!continuedAnswerId && sameId(target, continuedAnswerId));
  }

  /**
   * Whether a frame was received before. Several frames can share an event id, so the type is compared too.
   */
  #isRepeat(frame: StreamEvent, eventId: string | undefined): boolean {
    if (!eventId) return false;
    const key = `${eventId} ${frame.type} ${frame.mid ?? ''}`;
    if (this.#seen.has(key) || (this.resumedAfter && compareStreamEventIds(eventId, this.resumedAfter) <= 0))
      return true;
    this.#seen.add(key);
    return false;
  }

  /**
   * Returns the answer that a frame belongs to. Remembers it, because later frames may omit the id, for example after an
   * interruption in a report.
   */
  #trackAnswer(raw: StreamEvent): MessageId | null {
    const announced = raw.type === 'response_message' ? asMessage(raw.v) : null;
    if (announced) this.answerId = announced.id;
    const { currentMid } = this.session.states.getSSEState(this.chatId);
    const target = raw.mid ?? this.answerId ?? this.options.message_id ?? currentMid;
    if (isChunk(raw)) this.answerId = target;
    return target;
  }

  #addContext(raw: StreamEvent, eventId: string | undefined): Frame {
    const { chatId, session, options } = this;
    return {
      ...raw,
      eventId,
      chatId: Number(chatId),
      target: this.#trackAnswer(raw),
      at: new Date().toISOString(),
      waitingMessageId: options.waitingMessageId ?? session.turns.waitingMessageId(chatId),
      isResumed: options.isResume ?? false,
    };
  }

  #apply(frames: Frame[]): void {
    const { session, chatId } = this;
    let messages = session.messages.read(chatId);
    const steps = frames.map((frame) => {
      const before = messages;
      messages = this.#applyOne(before, frame);
      return { frame, before, after: messages };
    });
    // One change for all frames, so that the screen renders once.
    session.messages.change(chatId, () => messages);
    for (const { frame, before, after } of steps) {
      this.#saveEventId(frame.eventId, this.answerId);
      emitFrameEvents(frame, before, after);
    }
  }

  /**
   * Applies a frame. Invalid frames are skipped: if they broke the connection, the next one would deliver
   * them again.
   */
  #applyOne(messages: ChatMessage[], frame: Frame): ChatMessage[] {
    try {
      return applyFrame(this.#withoutStoredText(messages, frame), frame);
    } catch (error) {
      console.error('[SSE] Error applying a frame of type', frame.type, error);
      return messages;
    }
  }

  /**
   * Clears an answer's text that was loaded from the service before the stream announced the answer. It is unknown
   * which frames that text includes, so appending the stream's text could duplicate words.
   */
  #withoutStoredText(messages: ChatMessage[], { type, v }: Frame): ChatMessage[] {
    // An answer that continues after a question to the user keeps its text.
    if (type !== 'response_message' || this.options.resume_value) return messages;
    const answer = asMessage(v);
    const isFromStream = answer && this.session.eventIds.ofMessage(this.chatId, answer.id) !== undefined;
    if (!answer || isFromStream) return messages;
    return replaceAt(messages, findLastMessageIndex(messages, answer.id), (message) => ({
      ...message,
      message: '',
      status: '',
      report_preview_markdown: '',
    }));
  }

  #saveEventId(eventId: string | undefined, messageId: MessageId | null): void {
    if (!eventId) return;
    this.lastEventId = newerEventId(this.lastEventId, eventId);
    this.session.eventIds.storeEventId(this.chatId, eventId, messageId);
  }
}

const isContent = ({ type }: Frame): boolean => CONTENT_SSE_EVENT_TYPES.has(type ?? '');

/** The chat's `currentMid` after a frame; undefined if the frame does not change it. */
function currentMidOf({ type, target, v }: Frame): MessageId | null | undefined {
  if (type === 'f' || type === 'i') return target;
  if (type === 'query_message' || type === 'response_message')
    return (asRecord(v)?.['id'] as MessageId | undefined) ?? null;
  return undefined;
}
