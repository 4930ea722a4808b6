import type { EditEvent, EditRecord } from '../journal/frames';
import type { EditJournal, EditQuestionState } from '../journal/journal';
import { isQuestionCall, parseQuestionArguments } from '../journal/questions';
import {
  callIdOf,
  countIn,
  dataOf,
  eventOf,
  failureIn,
  KNOWN_EVENTS,
  messageTextOf,
  seqOf,
  surfaceVisible,
  textIn,
} from '../journal/read-event';
import { describeToolCall } from '../journal/tools';
import { recordOrUndefined } from '../../api/result';
import { attemptErrorText, noticeOfTurnEnd } from './notices';
import type { EditRow, QuestionRow, ToolRow } from './row';

/** Returns the turn that a log position belongs to; 0 for none. */
export type TurnAt = (seq: number) => number;

const positionOf = (record: EditRecord): number => seqOf(record) || (countIn(record.seq) ?? 0);

export function turnsOf(records: readonly EditRecord[]): TurnAt {
  const starts = records
    .filter((record) => eventOf(record).type === 'turn/start')
    .map((record) => ({ seq: positionOf(record), turn: countIn(dataOf(eventOf(record))['turn']) ?? 0 }))
    .filter(({ seq }) => seq > 0);
  return (seq) => (seq ? (starts.findLast((start) => start.seq <= seq)?.turn ?? 0) : 0);
}

const QUESTION_CLOSED_TEXT = {
  answered: '已回答',
  timeout: '超时没有回答，这条提问已关闭',
  cancelled: '这条提问已取消',
};

export function questionRow(journal: EditJournal, question: EditQuestionState, seq: number): QuestionRow {
  const { callId, questions, resolved, closed } = question;
  return {
    kind: 'question',
    key: `question-${callId}`,
    seq,
    callId,
    questions,
    answers: journal.answers[callId] ?? question.answers,
    resolved,
    closed,
    closedText: closed && QUESTION_CLOSED_TEXT[closed],
    pending: false,
    stopped: false,
  };
}

/** A step of the assistant, which is a tool call. `setResult` adds its result. */
function stepRow(
  { presentations }: EditJournal,
  event: EditEvent,
  { callId, seq, time }: Pick<ToolRow, 'callId' | 'seq' | 'time'>,
): ToolRow {
  const { title, icon, kind: toolKind } = describeToolCall(dataOf(event), presentations);
  const state = { status: 'running', failed: false, reason: null, thinking: false } as const;
  return { kind: 'tool', key: `tool-${callId}`, seq, time, callId, title, icon, toolKind, ...state };
}
function setResult(step: ToolRow, event: EditEvent): void {
  const error = failureIn(event);
  step.status = error ? 'failed' : 'done';
  if (!error) return;
  step.failed = true;
  step.reason = textIn(error['reason']) ?? textIn(error['code']);
}

/** Converts the log to rows. */
export function logRowsOf(journal: EditJournal): EditRow[] {
  const rows: EditRow[] = [];
  /** Keys of answers and dividers, which the log can contain twice. */
  const keys = new Set<string>();
  /** The steps by call id. */
  const steps = new Map<string, ToolRow>();
  let stepsOfTurn: ToolRow[] = [];

  for (const record of journal.records) {
    const event = eventOf(record);
    if (!KNOWN_EVENTS.has(event.type)) continue;
    const data = dataOf(event);
    const seq = positionOf(record);
    const time = event.time ?? record.time ?? null;
    const isVisible = surfaceVisible(event);
    const text = isVisible ? messageTextOf(event) : '';
    switch (event.type) {
      case 'user/message':
        if (text && recordOrUndefined(data['source'])?.['kind'] === 'user')
          rows.push({ kind: 'user', key: `user-${seq}`, seq, text, time });
        break;
      case 'assistant/message': {
        if (!text) break;
        const [turn, step] = [countIn(data['turn']), countIn(data['step'])];
        const name = turn && step ? `assistant-${turn}-${step}` : `assistant-${seq}`;
        const key = keys.has(name) ? `${name}-${seq}` : name;
        keys.add(key);
        rows.push({ kind: 'assistant', key, seq, turn, step, text, time, streaming: false });
        break;
      }
      case 'tool/call': {
        if (!isVisible) break;
        const callId = callIdOf(data) ?? `seq-${seq}`;
        if (isQuestionCall(event)) {
          const questions = parseQuestionArguments(data['arguments']);
          const unknown = { callId, questions, answers: null, resolved: false, closed: null };
          rows.push(questionRow(journal, journal.questions[callId] ?? unknown, seq));
          break;
        }
        const step = stepRow(journal, event, { callId, seq, time });
        steps.set(callId, step);
        stepsOfTurn.push(step);
        rows.push(step);
        break;
      }
      case 'tool/result': {
        const step = steps.get(callIdOf(data) ?? '');
        if (isVisible && step) setResult(step, event);
        break;
      }
      case 'turn/end': {
        // A step without a result has not been completed.
        for (const step of stepsOfTurn) if (step.status === 'running') step.status = 'failed';
        stepsOfTurn = [];
        const notice = noticeOfTurnEnd(data);
        if (notice) rows.push({ kind: 'notice', key: `notice-${seq}`, seq, ...notice });
        break;
      }
      case 'assistant/attempt': {
        const error = attemptErrorText(data);
        const row = { kind: 'notice', key: `notice-attempt-${seq}`, seq, tone: 'danger' } as const;
        if (error) rows.push({ ...row, text: error, reason: 'error' });
        break;
      }
      // Long conversations are compacted by the service; each compaction shows one divider.
      case 'compaction/summary':
      case 'compaction/end': {
        const key = `divider-${textIn(data['compactionId']) ?? textIn(data['id']) ?? `seq-${seq}`}`;
        if (!keys.has(key)) rows.push({ kind: 'divider', key, seq, text: '对话已压缩' });
        keys.add(key);
        break;
      }
      // Excluded by `KNOWN_EVENTS`.
      case undefined:
    }
  }
  return rows;
}
