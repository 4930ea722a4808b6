import { recordOrUndefined } from '../../api/result';
import { numberIn, textIn, type Fields } from './frames';

/** An entry of a conversation's log. */
export interface EditEvent {
  /** Such as "turn/start", "user/message" or "tool/call". */
  type: string;
  /** Position in the log, which counts from 1 without gaps; 0 if the service has sent none. */
  seq: number;
  time: string | number | null;
  /** Null if the entry does not name it. */
  turn: number | null;
  step: number | null;
  /** The text of a message. */
  text: string;
  /** Connects the call of a tool with its result. */
  callId: string;
  /** Why the call of a tool has failed. */
  error: Fields | null;
  /** The conversation does not show it. */
  isHidden: boolean;
  data: Fields;
}

/** The texts of a message's parts. */
function textOfContent(content: unknown): string {
  const parts = Array.isArray(content) ? content.map(recordOrUndefined) : [];
  return parts
    .flatMap((part) => (part?.['type'] === 'text' && typeof part['text'] === 'string' ? part['text'] : []))
    .filter(Boolean)
    .join('\n');
}

/** Returns nothing for an invalid entry. */
function readEntry(value: unknown): EditEvent[] {
  const outer = recordOrUndefined(value);
  // Snapshots and older entries can be wrapped.
  const entry = recordOrUndefined(outer?.['event']) ?? outer;
  const type = textIn(entry?.['type']);
  if (!outer || !entry || !type) return [];

  const data = recordOrUndefined(entry['data']) ?? {};
  const message = recordOrUndefined(data['message']) ?? {};
  const seq = numberIn(entry['seq']) ?? numberIn(outer['seq']) ?? 0;
  const time = entry['time'] ?? outer['time'];
  // The service marks entries that do not belong to the visible conversation with the operation "replace".
  const operation = recordOrUndefined(entry['surfaceOp'] ?? data['surfaceOp']);
  const isHidden = operation?.['op'] === 'replace';
  // Typed text is in `content`, the assistant's in `message`; either can be missing.
  const contents = [message['content'], data['content']].map(textOfContent);
  const text = (type === 'user/message' ? contents.toReversed() : contents).find(Boolean) ?? '';
  const error = data['error'] ?? entry['error'];
  const hasFailed = message['isError'] === true || data['isError'] === true || Boolean(error);
  return [
    {
      type,
      seq,
      time: typeof time === 'number' ? time : textIn(time),
      turn: numberIn(data['turn']),
      step: numberIn(data['step']),
      text,
      callId:
        textIn(data['callId']) ?? textIn(message['toolCallId']) ?? textIn(data['toolCallId']) ?? `seq-${seq}`,
      error: hasFailed ? (recordOrUndefined(error) ?? {}) : null,
      isHidden,
      data,
    },
  ];
}

/** Reads entries and sorts them by their position. */
export const readEntries = (list: unknown): EditEvent[] =>
  (Array.isArray(list) ? list : []).flatMap(readEntry).toSorted((a, b) => a.seq - b.seq);

/** The start or end of the last turn. */
export const lastTurnEntry = (entries: readonly EditEvent[]): EditEvent | undefined =>
  entries.findLast(({ type }) => type === 'turn/start' || type === 'turn/end');
