import { recordOf } from '../../api/result';
import type { EditEvent, EditFrame, EditRecord } from './frames';
import type { EditAnswer, EditJournal, EditQuestion, EditQuestionState, QuestionClosed } from './journal';
import { callIdOf, countIn, dataOf, eventOf, failureIn, surfaceVisible, textIn } from './read-event';
import { argumentsIn, toolNameOf } from './tools';

/** What the assistant asks. A question is told live and stands in the log as a tool's call; its answer as well. */

type Questions = EditJournal['questions'];

const optionOf = (item: unknown) => {
  const { label, description } = recordOf(item) ?? {};
  return { label: textIn(label) ?? '', description: textIn(description) };
};
function readQuestions(list: unknown): EditQuestion[] {
  const items = (Array.isArray(list) ? list : []).map(recordOf).filter((item) => item !== undefined);
  return items.map((item, at) => ({
    id: textIn(item['id']) ?? `q-${at + 1}`,
    header: textIn(item['header']),
    question: textIn(item['question']) ?? '',
    multiSelect: item['multiSelect'] === true || item['multi_select'] === true,
    options: Array.isArray(item['options'])
      ? item['options'].filter((option) => recordOf(option)).map(optionOf)
      : [],
  }));
}
/** The questions of the tool's call that asks them. */
export const parseQuestionArguments = (value: unknown): EditQuestion[] =>
  readQuestions(argumentsIn(value)?.['questions']);
const readAnswers = (list: unknown): readonly EditAnswer[] | null =>
  Array.isArray(list) ? (list as EditAnswer[]) : null;

export const isQuestionCall = (event: EditEvent): boolean =>
  event.type === 'tool/call' && toolNameOf(dataOf(event)) === 'ask_user_question' && surfaceVisible(event);

const asked = (callId: string, known?: EditQuestionState): EditQuestionState =>
  known ?? { callId, questions: [], answers: null, resolved: false };
const orKnown = (questions: EditQuestion[], known: EditQuestionState) =>
  questions.length ? questions : known.questions;

/** An entry of the log that asks a question or brings its answer. */
export function withQuestionEvent(questions: Questions, event: EditEvent): Questions {
  const data = dataOf(event);
  const callId = callIdOf(data);
  if (!callId || !surfaceVisible(event)) return questions;
  const known = questions[callId];
  if (isQuestionCall(event)) {
    const before = asked(callId, known);
    const given = parseQuestionArguments(data['arguments']);
    const resolved = before.resolved || Boolean(before.closed);
    return { ...questions, [callId]: { ...before, questions: orKnown(given, before), resolved } };
  }
  if (event.type !== 'tool/result' || !known) return questions;
  const closed = known.closed ?? (failureIn(event) ? 'cancelled' : null);
  return { ...questions, [callId]: { ...known, resolved: true, closed } };
}

export function questionsFromRecords(records: readonly EditRecord[]): Questions {
  let questions: Questions = {};
  for (const record of records) questions = withQuestionEvent(questions, eventOf(record));
  return questions;
}

/** A question that is asked live; the log tells of it a little later. */
export function applyQuestionFrame(journal: EditJournal, frame: EditFrame): EditJournal {
  const callId = textIn(frame['callId']);
  if (!callId) return journal;
  const before = asked(callId, journal.questions[callId]);
  const question: EditQuestionState = {
    ...before,
    questions: orKnown(readQuestions(frame['questions']), before),
    answers: before.answers ?? journal.answers[callId] ?? null,
    resolved: before.resolved || Boolean(before.closed),
    closed: before.closed ?? null,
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
  given: unknown = null,
): EditJournal {
  const before = asked(callId, journal.questions[callId]);
  const answers = readAnswers(given) ?? before.answers;
  const closed = REASONS.includes(reason) ? (reason as QuestionClosed) : 'cancelled';
  return {
    ...journal,
    questions: { ...journal.questions, [callId]: { ...before, answers, resolved: true, closed } },
    answers: answers ? { ...journal.answers, [callId]: answers } : journal.answers,
  };
}

/** The service has taken the user's answers. */
export const markAnswered = (journal: EditJournal, callId: string, answers: readonly EditAnswer[]) =>
  markQuestionClosed(journal, callId, 'answered', answers);
