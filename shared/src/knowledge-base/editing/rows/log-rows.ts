import { recordOrUndefined } from '../../api/result';
import { textIn } from '../journal/frames';
import type { EditJournal, EditQuestionState } from '../journal/journal';
import type { EditEvent } from '../journal/log-entry';
import { isQuestionCall } from '../journal/questions';
import { describeToolCall } from '../journal/tools';
import { attemptErrorText, noticeOfTurnEnd } from './notices';
import type { EditRow, QuestionRow } from './row';

export const questionRow = (call: EditQuestionState, turn: number): QuestionRow => ({
  kind: 'question',
  key: `question-${call.callId}`,
  turn,
  ...call,
});

/** The key of an answer, which is the same while it is streamed. */
export const answerKey = (turn: number | null, step: number | null): string | null =>
  turn && step ? `assistant-${turn}-${step}` : null;

/** The row that an entry adds to the conversation, if any. Its turn is the current one until `endTurn` corrects that. */
function rowOf(entry: EditEvent, { turn, questions, toolDescriptions }: EditJournal): EditRow | null {
  const { seq, time, text, step, callId, data } = entry;
  switch (entry.type) {
    case 'user/message': {
      const isTyped = recordOrUndefined(data['source'])?.['kind'] === 'user';
      return isTyped && text ? { kind: 'user', key: `user-${seq}`, turn, seq, text, time } : null;
    }
    case 'assistant/message': {
      const key = answerKey(entry.turn, step) ?? `assistant-${seq}`;
      return text ? { kind: 'assistant', key, turn, step, text, time, streaming: false } : null;
    }
    case 'tool/call': {
      const call = questions[callId];
      if (isQuestionCall(entry)) return call ? questionRow(call, turn) : null;
      const state = { status: 'running', reason: null, thinking: false } as const;
      const { title, kind } = describeToolCall(entry, toolDescriptions);
      return { kind: 'tool', key: `tool-${callId}`, turn, time, title, isEdit: kind === 'edit', ...state };
    }
    case 'turn/end': {
      const notice = noticeOfTurnEnd(data);
      return notice ? { kind: 'notice', key: `notice-${seq}`, turn, text: notice } : null;
    }
    case 'assistant/attempt': {
      const error = attemptErrorText(data);
      return error ? { kind: 'notice', key: `notice-attempt-${seq}`, turn, text: error } : null;
    }
    case 'compaction/summary':
    case 'compaction/end': {
      const id = textIn(data['compactionId']) ?? textIn(data['id']) ?? `seq-${seq}`;
      return { kind: 'divider', key: `divider-${id}`, turn };
    }
    default:
      return null;
  }
}

/** Adds the result of a tool to the row of its call. */
function setResult(rows: readonly EditRow[], { callId, error }: EditEvent): void {
  const tool = rows.findLast(({ key }) => key === `tool-${callId}`);
  if (tool?.kind !== 'tool') return;
  tool.status = error ? 'failed' : 'done';
  tool.reason = textIn(error?.['reason']) ?? textIn(error?.['code']);
}

/** Completes the rows of a turn. Only its end tells its number, because the start of an older turn may not be loaded. */
function endTurn(rows: readonly EditRow[], turn: number | null): void {
  for (const row of rows) {
    row.turn = turn ?? row.turn;
    if (row.kind === 'tool' && row.status === 'running') row.status = 'stopped';
  }
}

/** Converts the log to rows. */
export function logRowsOf(journal: EditJournal): EditRow[] {
  const rows: EditRow[] = [];
  const keys = new Set<string>();
  /** Index of the turn's first row. */
  let firstOfTurn = 0;
  for (const entry of journal.entries) {
    const row = rowOf(entry, journal);
    if (row && !keys.has(row.key)) rows.push(row);
    // Entries such as answers can repeat and then need a key of their own. The entries of one compaction share a divider.
    else if (row && row.kind !== 'divider') rows.push({ ...row, key: `${row.key}-${entry.seq}` });
    if (row) keys.add(row.key);

    if (entry.type === 'tool/result') setResult(rows, entry);
    if (entry.type === 'turn/end') {
      endTurn(rows.slice(firstOfTurn), entry.turn);
      firstOfTurn = rows.length;
    }
  }
  return rows;
}
