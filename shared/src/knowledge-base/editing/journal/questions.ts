import { recordOrUndefined } from '../../api/result';
import type { EditEvent, EditFrame, EditRecord } from './frames';
import type { EditAnswer, EditJournal, EditQuestion, EditQuestionState, QuestionClosed } from './journal';
import { callIdOf, countIn, dataOf, eventOf, failureIn, surfaceVisible, textIn } from './read-event';
import { argumentsIn, toolNameOf } from './tools';

/**
 * Questions of the assistant. A question arrives as a frame and is also in the log as a tool call, its answer as the
 * result.
 */

type Questions = EditJournal['questions'];

const optionOf = (item: unknown) => {
  const { label, description } = recordOrUndefined(item) ?? {};
  return { label: textIn(label) ?? '', description: textIn(description) };
};
function readQuestions(list: unknown): EditQuestion[] {
  const items = (Array.isArray(list) ? list : []).map(recordOrUndefined).filter((item) => item !== undefined);
  return items.map((item, index) => ({
    id: textIn(item['id']) ?? `q-${index + 1}`,
    header: textIn(item['header']),
    question: textIn(item['question']) ?? '',
    multiSelect: item['multiSelect'] === true || item['multi_select'] === true,
    options: Array.isArray(item['options'])
      ? item['options'].filter((option) => recordOrUndefined(option)).map(optionOf)
      : [],
  }));
}
/** Reads the questions from the arguments of the tool call. */
export const parseQuestionArguments = (value: unknown): EditQuestion[] =>
  readQuestions(argumentsIn(value)?.['questions']);
const readAnswers = (list: unknown): readonly EditAnswer[] | null =>
  Array.isArray(list) ? (list as EditAnswer[]) : null;

export const isQuestionCall = (event: EditEvent): boolean =>
  event.type === 'tool/call' && toolNameOf(dataOf(event)) === 'ask_user_question' && surfaceVisible(event);

const questionState = (callId: string, existing?: EditQuestionState): EditQuestionState =>
  existing ?? { callId, questions: [], answers: null, resolved: false, closed: null };
const orExisting = (questions: EditQuestion[], existing: EditQuestionState) =>
  questions.length ? questions : existing.questions;

/** Applies a log entry that contains a question or its answer. */
export function withQuestionEvent(questions: Questions, event: EditEvent): Questions {
  const data = dataOf(event);
  const callId = callIdOf(data);
  if (!callId || !surfaceVisible(event)) return questions;
  const existing = questions[callId];
  if (isQuestionCall(event)) {
    const before = questionState(callId, existing);
    const received = parseQuestionArguments(data['arguments']);
    return { ...questions, [callId]: { ...before, questions: orExisting(received, before) } };
  }
  if (event.type !== 'tool/result' || !existing) return questions;
  const closed = existing.closed ?? (failureIn(event) ? 'cancelled' : null);
  return { ...questions, [callId]: { ...existing, resolved: true, closed } };
}

export function questionsFromRecords(records: readonly EditRecord[]): Questions {
  let questions: Questions = {};
  for (const record of records) questions = withQuestionEvent(questions, eventOf(record));
  return questions;
}

/** Applies a question from the stream; its log entry follows later. */
export function applyQuestionFrame(journal: EditJournal, frame: EditFrame): EditJournal {
  const callId = textIn(frame['callId']);
  if (!callId) return journal;
  const before = questionState(callId, journal.questions[callId]);
  const question: EditQuestionState = {
    ...before,
    questions: orExisting(readQuestions(frame['questions']), before),
    answers: before.answers ?? journal.answers[callId] ?? null,
    pending: !before.closed,
    seq: before.seq ?? countIn(frame['seq']) ?? journal.lastSeq,
    turn: countIn(frame['turn']) ?? before.turn ?? null,
    step: countIn(frame['step']) ?? before.step ?? null,
  };
  return { ...journal, questions: { ...journal.questions, [callId]: question } };
}

const REASONS: readonly unknown[] = ['answered', 'timeout', 'cancelled'] satisfies QuestionClosed[];

export function markQuestionClosed(
  journal: EditJournal,
  callId: string,
  reason: unknown = 'cancelled',
  received: unknown = null,
): EditJournal {
  const before = questionState(callId, journal.questions[callId]);
  const answers = readAnswers(received) ?? before.answers;
  const closed = REASONS.includes(reason) ? (reason as QuestionClosed) : 'cancelled';
  return {
    ...journal,
    questions: { ...journal.questions, [callId]: { ...before, answers, resolved: true, closed } },
    answers: answers ? { ...journal.answers, [callId]: answers } : journal.answers,
  };
}

/** Marks a question as answered after the service has accepted the answers. */
export const markAnswered = (journal: EditJournal, callId: string, answers: readonly EditAnswer[]) =>
  markQuestionClosed(journal, callId, 'answered', answers);
