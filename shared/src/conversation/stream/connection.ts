import { textOf } from '@/platform/text-of';
import type { ChatId, ChatMessage, MessageId } from '../types';
import type { ChatSession } from '../chat-session';
import { StreamReader, type StreamRequest } from '@/core/http/stream-reader';
import { compareStreamEventIds, newerEventId } from '../messages/event-ids';
import { sameId } from '../messages/chat-id';
import { findLastMessage, replaceAt } from '../messages/find-message';
import { rememberChatTitle } from '@/navigation/chat-titles';
import type { SSEStreamState, StreamStartOptions } from '../stream-state';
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
import { confirmSend } from './settle-send';
import { notifySender, type Turn } from './turn';

const SILENCE = 45_000;
const SHORT_SILENCE = 3000;
const LOOK_EVERY = 5000;

/** One open stream: puts what arrives into the chat's messages and remembers how far they are complete. */
export class ChatStreamConnection {
  readonly chatId: ChatId;
  readonly #reader: StreamReader;
  readonly #queue = new FrameQueue((frames) => this.#apply(frames));
  readonly #seen = new Set<string>();
  readonly #watch: ReturnType<typeof setInterval>;
  /** The answer that this stream writes. */
  answerId: MessageId | null;
  /** Its turn is over; only the goodbye is missing. */
  hasEnded = false;
  lastEventId: string | undefined;

  constructor(
    private readonly session: ChatSession,
    readonly turn: Turn,
    readonly options: StreamStartOptions,
    request: StreamRequest,
    /** Everything up to here is in the messages already. */
    private readonly after: string | undefined,
    private readonly outcome: ConnectionOutcome,
  ) {
    this.chatId = options.chatId;
    this.answerId = options.message_id ?? null;
    this.lastEventId = after;
    this.#reader = new StreamReader(request, {
      open: () => outcome.opened(this),
      message: (data, eventId) => this.#receive(data, eventId),
      error: (status, text) => outcome.failed(this, status, text),
      exception: (message) => outcome.failed(this, 0, message),
      end: () => (this.hasEnded ? outcome.closed(this, undefined) : outcome.failed(this, 0, 'ended early')),
    });
    this.#watch = setInterval(() => {
      if (this.#reader.silence >= SILENCE) void outcome.silent(this);
    }, LOOK_EVERY);
  }

  /** The silence was explained: start counting again. */
  resetSilence(): void {
    this.#reader.resetSilence();
  }

  /** For whoever expects its end: finds out whether it is dead before the silence has become long. */
  async checkSilence(): Promise<void> {
    if (!this.hasEnded && this.#reader.silence >= SHORT_SILENCE) await this.outcome.silent(this);
  }

  /** What has arrived is kept; nothing more will. */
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
      this.#remember(eventId, null);
      if (raw.done) this.outcome.done(this, raw);
      else this.outcome.closed(this, raw.reason);
      return;
    }
    if (this.#isRepeat(raw, eventId)) return;
    const frame = this.#complete(raw, eventId);
    // The service holds the whole answer by now, and it is being read.
    if (this.hasEnded && (isChunk(frame) || frame.type === 'response_message')) return;
    if (CONTENT_SSE_EVENT_TYPES.has(frame.type ?? '')) {
      if (this.#isAnswerTo(this.turn, frame)) notifySender(this.turn, true);
      this.session.recovery.resetRetries(this.chatId);
    }
    if (!this.hasEnded) this.session.states.setSSEState(this.chatId, stateAfter(frame));
    if (isChunk(frame)) {
      this.#queue.add(frame);
      return;
    }
    this.#queue.flush();
    this.#apply([frame]);
    if (frame.type !== 'query_message') return;
    confirmSend(this.session, this.chatId);
    // The device must not bring the unsent one back.
    this.session.save(this.chatId);
  }

  /** What a resumed stream brings may have been asked elsewhere, while the question from here got lost. */
  #isAnswerTo({ sent }: Turn, { target }: Frame): boolean {
    return !this.options.isResume || (!!sent?.message_id && sameId(target, sent.message_id));
  }

  /** A frame may name several fields of one event, so that its type counts too. */
  #isRepeat(frame: StreamEvent, eventId: string | undefined): boolean {
    if (!eventId) return false;
    const key = `${eventId} ${frame.type} ${frame.mid ?? ''}`;
    if (this.#seen.has(key) || (this.after && compareStreamEventIds(eventId, this.after) <= 0)) return true;
    this.#seen.add(key);
    return false;
  }

  #complete(raw: StreamEvent, eventId: string | undefined): Frame {
    const { chatId, session, options } = this;
    const announced = asMessage(raw.v);
    if (raw.type === 'response_message' && announced) this.answerId = announced.id;
    const target =
      raw.mid ?? this.answerId ?? options.message_id ?? session.states.getSSEState(chatId).currentMid;
    // Also after a break in a report, where nothing else names the answer any more.
    if (isChunk(raw)) this.answerId = target;
    return {
      ...raw,
      eventId,
      chatId: Number(chatId),
      target,
      at: new Date().toISOString(),
      waitingMessageId: options.waitingMessageId ?? session.turns.waitingMessageId(chatId),
      isResumed: options.isResume,
    };
  }

  #apply(frames: Frame[]): void {
    const { session, chatId } = this;
    for (const frame of frames) this.#note(frame);
    const steps: [Frame, ChatMessage[]][] = [];
    let previous = session.messages.read(chatId);
    session.messages.change(chatId, (messages) =>
      frames.reduce((list, frame) => {
        const next = this.#applied(list, frame);
        steps.push([frame, next]);
        return next;
      }, messages),
    );
    for (const [frame, next] of steps) {
      this.#remember(frame.eventId, this.answerId);
      emitFrameEvents(frame, previous, next);
      previous = next;
    }
  }

  /** One that cannot be understood costs itself, not the line: it would come again with the next one. */
  #applied(messages: ChatMessage[], frame: Frame): ChatMessage[] {
    try {
      return applyFrame(this.#withoutUnplacedText(messages, frame), frame);
    } catch (error) {
      console.error('[SSE] Error applying a frame of type', frame.type, error);
      return messages;
    }
  }

  #note({ type, v, c_id }: Frame): void {
    if (type === 'f' || type === 'interrupt') this.turn.hasAnswer = true;
    if (type === 'e' || type === 'violation') this.turn.isRejected = true;
    if (type !== 'title' || !textOf(v)) return;
    this.turn.title = textOf(v);
    rememberChatTitle(c_id ?? this.chatId, textOf(v));
  }

  /**
   * An answer of which nothing has streamed in yet comes whole. Text of it that was read from the service meanwhile
   * reaches up to an unknown frame and would be doubled.
   */
  #withoutUnplacedText(messages: ChatMessage[], { type, v }: Frame): ChatMessage[] {
    const answer = type === 'response_message' && !this.options.resume_value ? asMessage(v) : null;
    if (!answer || this.session.eventIds.ofMessage(this.chatId, answer.id)) return messages;
    return replaceAt(messages, findLastMessage(messages, answer.id), (message) =>
      message.message || message.status || message.report_preview_markdown
        ? { ...message, message: '', status: '', report_preview_markdown: '' }
        : message,
    );
  }

  #remember(eventId: string | undefined, messageId: MessageId | null): void {
    if (!eventId) return;
    this.lastEventId = newerEventId(this.lastEventId, eventId);
    this.session.eventIds.storeEventId(this.chatId, eventId, messageId);
  }
}

function stateAfter(frame: Frame): Partial<SSEStreamState> {
  switch (frame.type) {
    case 'f':
    case 'i':
      return { isGenerating: true, currentMid: frame.target };
    case 'query_message':
    case 'response_message':
      return { isGenerating: true, currentMid: (asRecord(frame.v)?.['id'] as MessageId | undefined) ?? null };
    case 'interrupt':
    case 't':
    case 'rc':
      return { isGenerating: true };
    case 'stopped':
    case 'e':
    case 'violation':
      return { isGenerating: false };
    default:
      return {};
  }
}
