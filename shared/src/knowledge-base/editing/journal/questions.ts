import { recordOrUndefined } from '../../api/result';
import { numberIn, textIn, type EditFrame } from './frames';
import type { EditAnswer, EditJournal, EditQuestion, EditQuestionState } from './journal';
import type { EditEvent } from './log-entry';
import { argumentsOf, toolNameOf } from './tools';

/** The assistant asks questions with a tool. The call arrives as a frame and in the log, in any order. */

type Questions = EditJournal['questions'];

const recordsIn = (list: unknown) =>
  (Array.isArray(list) ? list : []).map(recordOrUndefined).filter((item) => item !== undefined);

const readQuestions = (list: unknown): EditQuestion[] =>
  recordsIn(list).map((item, index) => ({
    id: textIn(item['id']) ?? `q-${index + 1}`,
    question: textIn(item['question']) ?? '',
    multiSelect: item['multiSelect'] === true || item['multi_select'] === true,
    options: recordsIn(item['options']).map(({ label, description }) => ({
      label: textIn(label) ?? '',
      description: textIn(description),
    })),
  }));

export const isQuestionCall = (entry: EditEvent): boolean =>
  entry.type === 'tool/call' && toolNameOf(entry) === 'ask_user_question';

function withCall(questions: Questions, callId: string, seq: number, list: unknown): Questions {
  if (questions[callId]) return questions;
  const call: EditQuestionState = {
    callId,
    seq,
    questions: readQuestions(list),
    answers: null,
    state: 'open',
  };
  return { ...questions, [callId]: call };
}

/** Applies log entries that contain questions or their results. */
export function questionsFromRecords(before: Questions, entries: readonly EditEvent[]): Questions {
  let questions = before;
  for (const entry of entries) {
    const { callId, seq, error } = entry;
    if (isQuestionCall(entry)) questions = withCall(questions, callId, seq, argumentsOf(entry)['questions']);
    const call = questions[callId];
    // A frame may already have told more precisely why the question was closed.
    if (entry.type === 'tool/result' && call?.state === 'open')
      questions = { ...questions, [callId]: { ...call, state: error ? 'cancelled' : 'answered' } };
  }
  return questions;
}

export function applyQuestionFrame(journal: EditJournal, frame: EditFrame): EditJournal {
  const callId = textIn(frame['callId']);
  if (!callId) return journal;
  const seq = numberIn(frame['seq']) ?? journal.lastSeq;
  return { ...journal, questions: withCall(journal.questions, callId, seq, frame['questions']) };
}

export function markQuestionClosed(
  journal: EditJournal,
  callId: string,
  state: EditQuestionState['state'],
  answers: readonly EditAnswer[] | null = null,
): EditJournal {
  const call = journal.questions[callId];
  if (!call) return journal;
  const closed = { ...call, state, answers: answers ?? call.answers };
  return { ...journal, questions: { ...journal.questions, [callId]: closed } };
}

export function applyQuestionClosedFrame(journal: EditJournal, frame: EditFrame): EditJournal {
  const { callId, reason, answers } = frame;
  const state = reason === 'answered' || reason === 'timeout' ? reason : 'cancelled';
  return markQuestionClosed(
    journal,
    textIn(callId) ?? '',
    state,
    Array.isArray(answers) ? (answers as EditAnswer[]) : null,
  );
}
