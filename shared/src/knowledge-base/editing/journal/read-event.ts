import { recordOrUndefined } from '../../api/result';
import type { EditEvent, EditRecord, Fields } from './frames';

/** Helpers that read log entries with missing fields. */

export const textIn = (value: unknown): string | null =>
  typeof value === 'string' && value ? value : typeof value === 'number' ? String(value) : null;
/** Returns 0 for invalid numbers. */
export const numberIn = (value: unknown): number => {
  const number = Number(value);
  return Number.isFinite(number) ? number : 0;
};
/** Reads a turn, step or log position, which count from 1; null if missing. */
export const countIn = (value: unknown): number | null => (numberIn(value) > 0 ? numberIn(value) : null);

export const eventOf = (record: EditRecord): EditEvent => record.event ?? record;
export const seqOf = (record: EditRecord): number => countIn(eventOf(record).seq) ?? 0;
export const dataOf = (event: EditEvent): Fields => recordOrUndefined(event.data) ?? {};
export const messageOf = (data: Fields): Fields => recordOrUndefined(data['message']) ?? {};

export const KNOWN_EVENTS: ReadonlySet<unknown> = new Set([
  'turn/start',
  'turn/end',
  'user/message',
  'assistant/message',
  'assistant/attempt',
  'tool/call',
  'tool/result',
  'compaction/start',
  'compaction/summary',
  'compaction/prune',
  'compaction/end',
  'session/title',
]);
const MESSAGE_EVENTS: ReadonlySet<unknown> = new Set([
  'user/message',
  'assistant/message',
  'tool/call',
  'tool/result',
]);
export const isMessage = (record: EditRecord): boolean => MESSAGE_EVENTS.has(eventOf(record).type);

/** Whether an entry is visible; replaced ones are not. */
export function surfaceVisible(event: EditEvent): boolean {
  const operation = recordOrUndefined(event.surfaceOp ?? dataOf(event)['surfaceOp']);
  return operation?.['op'] !== 'replace';
}

export function textOfContent(content: unknown): string {
  const parts = Array.isArray(content) ? content.map(recordOrUndefined) : [];
  return parts
    .flatMap((part) => (part?.['type'] === 'text' && typeof part['text'] === 'string' ? part['text'] : []))
    .filter(Boolean)
    .join('\n');
}

export const callIdOf = (data: Fields): string | null =>
  textIn(data['callId']) ?? textIn(messageOf(data)['toolCallId']) ?? textIn(data['toolCallId']);

/** The error of a tool result; null if it succeeded. */
export function failureIn(event: EditEvent): Fields | null {
  const data = dataOf(event);
  const error = data['error'] ?? event.error;
  const failed = messageOf(data)['isError'] === true || data['isError'] === true || Boolean(error);
  return failed ? (recordOrUndefined(error) ?? {}) : null;
}

export const messageTextOf = (event: EditEvent): string => {
  const data = dataOf(event);
  const [nested, direct] = [messageOf(data)['content'], data['content']];
  return event.type === 'user/message'
    ? textOfContent(direct) || textOfContent(nested)
    : textOfContent(nested) || textOfContent(direct);
};
