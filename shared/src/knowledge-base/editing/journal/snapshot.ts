import { streamFromSnapshot } from './attempt-stream';
import { updateCommitAnchor } from './commits';
import { deltasFromSnapshot } from './deltas';
import type { EditFrame } from './frames';
import type { EditJournal } from './journal';
import { withoutConfirmedMessage } from './pending-message';
import { questionsFromRecords } from './questions';
import { countIn, dataOf, eventOf, numberIn, seqOf } from './read-event';
import { oldestOf, sortedRecords } from './records';

/** Replaces the journal's content by the snapshot. `keepLocalState` then restores what snapshots do not contain. */
export function applySnapshot(journal: EditJournal, frame: EditFrame): EditJournal {
  const records = sortedRecords(frame['records']);
  const cursor = numberIn(frame['cursor']);
  const stream = streamFromSnapshot(frame['assistantStream']);
  let { running, turn } = journal;
  for (const event of records.map(eventOf)) {
    if (event.type !== 'turn/start' && event.type !== 'turn/end') continue;
    running = event.type === 'turn/start';
    turn = countIn(dataOf(event)['turn']) ?? turn;
  }
  const pendingQuestions = Object.entries(journal.questions).filter(([, question]) => question.pending);
  return {
    ...journal,
    ...deltasFromSnapshot(frame, records),
    records,
    cursor,
    hasMore: frame['hasMore'] === true,
    lastSeq: Math.max(cursor, ...records.map(seqOf)),
    oldestSeq: oldestOf(records),
    stream,
    questions: { ...Object.fromEntries(pendingQuestions), ...questionsFromRecords(records) },
    answers: {},
    pendingUser: null,
    running: running || stream !== null,
    turn: stream?.turn ?? turn,
    publishedThisTurn: false,
    saving: false,
    commits: [],
  };
}

/**
 * Restores what snapshots do not contain, if the conversation is the same: the pending message, the results of saving
 * and the given answers.
 */
export function keepLocalState(before: EditJournal, after: EditJournal): EditJournal {
  const questions = Object.fromEntries(
    Object.entries(after.questions).map(([callId, question]) => {
      const localQuestion = before.questions[callId];
      const closed = localQuestion?.closed ?? question.closed;
      const resolved = Boolean(localQuestion?.resolved) || question.resolved;
      return [callId, { ...question, ...localQuestion, closed, resolved }];
    }),
  );
  const { pendingUser, commits, answers } = before;
  const merged: EditJournal = { ...after, pendingUser, commits, answers, questions };
  return after.records.map(eventOf).reduce((journal, event) => {
    const turn = countIn(dataOf(event)['turn']);
    return event.type === 'turn/end'
      ? updateCommitAnchor(journal, turn, seqOf(event))
      : withoutConfirmedMessage(journal, event);
  }, merged);
}
