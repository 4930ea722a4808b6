import { isRecord } from '@/platform/is-record';
import { parseForeignJson } from '@/platform/limit-marks';
import type { ChatMessage, MessageId } from '../types';
import { readMessage } from '../messages/read-message';

/** A frame as sent by the service; its fields depend on its type. */
export interface StreamEvent {
  /** Pieces of text: `f` of the answer, `i` of its progress, `t` of a tool, `rc` of a report. `e`: an error. */
  type?: string;
  /** The answer that the frame belongs to. */
  mid?: MessageId;
  /** Replaces `mid` in some frames with `done`. */
  message_id?: MessageId;
  /** The content: a text, a record or a list. */
  v?: unknown;
  /** The chat of a result. */
  cid?: number | string;
  /** The chat of a new title. */
  c_id?: number | string;
  company_name?: unknown;
  report_key?: string | null;
  report_name?: string | null;
  /** The answer is complete, unless `stream_active` is false. */
  done?: boolean;
  /** The connection ends, with or without a complete answer. */
  close?: boolean;
  /** Why there is no answer, or why the connection ends. */
  reason?: string;
  /** False if the stream has no running answer to send. */
  stream_active?: boolean;
  intent?: string[];
  kb_used?: boolean;
}

/** A frame with the context of its connection. */
export interface Frame extends StreamEvent {
  /** The event id. Without one, only the text shows whether a frame was sent before. */
  eventId: string | undefined;
  /** The chat of the connection, for new messages. */
  chatId: number;
  /** The answer that the frame belongs to, even if the frame does not name it. */
  target: MessageId | null;
  /** The time of arrival, ISO 8601. */
  at: string;
  /** The local message that the service's copy replaces. */
  waitingMessageId: string | null;
  /** The stream was resumed, so it may contain the answer to another message. */
  isResumed: boolean;
}

/** Frames with chunks of text; several are applied together. */
const CHUNK_TYPES = new Set(['f', 'i', 't', 'rc']);
export const isChunk = (frame: StreamEvent): boolean => CHUNK_TYPES.has(frame.type ?? '');

/** Frames that prove that an answer is being received. */
export const CONTENT_SSE_EVENT_TYPES: ReadonlySet<string> = new Set([
  'f',
  'i',
  'query_message',
  'response_message',
  't',
  'rc',
  'rc_done',
  'interrupt',
  'tendata',
  'stopped',
]);

export function parseFrame(data: string): StreamEvent | null {
  try {
    const frame = parseForeignJson(data);
    return isRecord(frame) ? frame : null;
  } catch {
    return null;
  }
}

/** Returns a frame's value if it is a record. */
export const asRecord = (value: unknown): Record<string, unknown> | null => (isRecord(value) ? value : null);
/** Parses a message without its null fields; returns null without an id. */
export const asMessage = (value: unknown): (Partial<ChatMessage> & { id: MessageId }) | null => {
  const message = readMessage(value);
  const id: unknown = message?.id;
  if (typeof id !== 'number' && !(typeof id === 'string' && id)) return null;
  return Object.fromEntries(Object.entries(message ?? {}).filter(([, field]) => field !== null)) as {
    id: MessageId;
  };
};
