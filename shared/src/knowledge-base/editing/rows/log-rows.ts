import type { EditEvent, Fields } from '../journal/frames';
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

const QUESTION_CLOSED_TEXT = {
  answered: '已回答',
  timeout: '超时没有回答，这条提问已关闭',
  cancelled: '这条提问已取消',
};

export function questionRow(journal: EditJournal, question: EditQuestionState, seq: number): QuestionRow {
  const { callId, questions, resolved } = question;
  const closed = question.closed ?? null;
  return {
    kind: 'question',
    key: `question-${callId}`,
    seq,
    callId,
    questions,
    answers: journal.answers[callId] ?? question.answers,
    resolved: resolved || closed !== null,
    closed,
    closedText: closed && QUESTION_CLOSED_TEXT[closed],
    pending: false,
    stopped: false,
  };
}

/** Reads the rows from the log, and a function that returns the turn of a log position. */
export function readLog(journal: EditJournal): { rows: EditRow[]; turnAt: TurnAt } {
  const rows: EditRow[] = [];
  const assistantKeys = new Set<string>();
  const turnStarts: { seq: number; turn: number }[] = [];
  /** Row indexes of the assistant's steps, by call id. */
  const stepIndexes = new Map<string, number>();
  /** Row indexes of steps without a result. */
  let runningSteps: number[] = [];
  const compactionIds = new Set<string>();

  const assistantKey = (data: Fields, seq: number): string => {
    const [turn, step] = [countIn(data['turn']), countIn(data['step'])];
    const key = turn && step ? `assistant-${turn}-${step}` : `assistant-${seq}`;
    return assistantKeys.has(key) ? `${key}-${seq}` : key;
  };
  /** Adds a step of the assistant, which is a tool call. A question to the user is one too. */
  const addStep = (event: EditEvent, seq: number, time: ToolRow['time']) => {
    const data = dataOf(event);
    const callId = callIdOf(data) ?? `seq-${seq}`;
    if (isQuestionCall(event)) {
      const question = journal.questions[callId] ?? {
        callId,
        questions: parseQuestionArguments(data['arguments']),
        answers: null,
        resolved: false,
      };
      rows.push(questionRow(journal, question, seq));
      return;
    }
    const { title, icon, kind: toolKind } = describeToolCall(data, journal.presentations);
    const state = { status: 'running', failed: false, reason: null, thinking: false } as const;
    stepIndexes.set(callId, rows.length);
    runningSteps.push(rows.length);
    rows.push({ kind: 'tool', key: `tool-${callId}`, seq, time, callId, title, icon, toolKind, ...state });
  };
  const addStepResult = (event: EditEvent) => {
    const callId = callIdOf(dataOf(event));
    const index = stepIndexes.get(callId ?? '');
    const row = index === undefined ? undefined : rows[index];
    if (index === undefined || row?.kind !== 'tool') return;
    const error = failureIn(event);
    rows[index] = error
      ? { ...row, status: 'failed', failed: true, reason: textIn(error['reason']) ?? textIn(error['code']) }
      : { ...row, status: 'done' };
  };
  /** Marks steps without a result as failed at the end of their turn. */
  const endSteps = () => {
    for (const index of runningSteps) {
      const row = rows[index];
      if (row?.kind === 'tool' && row.status === 'running') rows[index] = { ...row, status: 'failed' };
    }
    runningSteps = [];
  };
  /** Long conversations are compacted by the service; each compaction shows one divider. */
  const addDivider = (data: Fields, seq: number) => {
    const id = textIn(data['compactionId']) ?? textIn(data['id']) ?? `seq-${seq}`;
    if (!compactionIds.has(id)) rows.push({ kind: 'divider', key: `divider-${id}`, seq, text: '对话已压缩' });
    compactionIds.add(id);
  };

  for (const record of journal.records) {
    const event = eventOf(record);
    if (!KNOWN_EVENTS.has(event.type)) continue;
    const data = dataOf(event);
    const seq = seqOf(record) || (countIn(record.seq) ?? 0);
    const time = event.time ?? record.time ?? null;
    const isVisible = surfaceVisible(event);
    const text = isVisible ? messageTextOf(event) : '';
    switch (event.type) {
      case 'turn/start':
        if (seq) turnStarts.push({ seq, turn: countIn(data['turn']) ?? 0 });
        break;
      case 'user/message':
        if (text && recordOrUndefined(data['source'])?.['kind'] === 'user')
          rows.push({ kind: 'user', key: `user-${seq}`, seq, text, time });
        break;
      case 'assistant/message': {
        if (!text) break;
        const key = assistantKey(data, seq);
        assistantKeys.add(key);
        const [turn, step] = [countIn(data['turn']), countIn(data['step'])];
        rows.push({ kind: 'assistant', key, seq, turn, step, text, time, streaming: false });
        break;
      }
      case 'tool/call':
        if (isVisible) addStep(event, seq, time);
        break;
      case 'tool/result':
        if (isVisible) addStepResult(event);
        break;
      case 'turn/end': {
        endSteps();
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
      case 'compaction/summary':
      case 'compaction/end':
        addDivider(data, seq);
    }
  }
  const turnAt: TurnAt = (seq) => (seq ? (turnStarts.findLast((start) => start.seq <= seq)?.turn ?? 0) : 0);
  return { rows, turnAt };
}
