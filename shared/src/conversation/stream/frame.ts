import { isRecord } from '@/platform/is-record';
import type { ChatMessage, MessageId } from '../types';
import { readMessage } from '../messages/read-message';

/** One frame as the service sends it; which fields it has depends on its type. */
export interface StreamEvent {
  type?: string;
  mid?: MessageId;
  message_id?: MessageId;
  v?: unknown;
  cid?: number | string;
  c_id?: number | string;
  company_name?: unknown;
  report_key?: string | null;
  report_name?: string | null;
  done?: boolean;
  close?: boolean;
  reason?: string;
  stream_active?: boolean;
  intent?: string[];
  kb_used?: boolean;
}

/** A frame with what its connection knows about it. */
export interface Frame extends StreamEvent {
  /** Its own event id; frames without one cannot be told from repeats. */
  eventId?: string | undefined;
  /** The chat of the connection, for new messages. */
  chatId: number;
  /** The answer that the frame is about, also when it does not name one. */
  target: MessageId | null;
  /** When it arrived, ISO 8601. */
  at: string;
  /** The message on this side that the service's copy of the user's message replaces. */
  waitingMessageId?: MessageId | null | undefined;
  /** The stream was not opened by a question, so that it may bring the answer to another one. */
  isResumed?: boolean | undefined;
}

/** Text arriving in pieces; several are applied together. */
const CHUNK_TYPES = new Set(['f', 'i', 't', 'rc']);
export const isChunk = (frame: StreamEvent): boolean => CHUNK_TYPES.has(frame.type ?? '');

/** Frames that show that an answer really arrives. */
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
    const frame: unknown = JSON.parse(data);
    return isRecord(frame) ? frame : null;
  } catch {
    return null;
  }
}

/** Values of frames are read defensively: anything else than expected counts as absent. */
export const asRecord = (value: unknown): Record<string, unknown> | null => (isRecord(value) ? value : null);
/** What a message does not have yet comes as null, or not at all. */
export const asMessage = (value: unknown): (Partial<ChatMessage> & { id: MessageId }) | null => {
  const message = readMessage(value);
  const id: unknown = message?.id;
  if (typeof id !== 'number' && !(typeof id === 'string' && id)) return null;
  return Object.fromEntries(Object.entries(message ?? {}).filter(([, field]) => field !== null)) as {
    id: MessageId;
  };
};
