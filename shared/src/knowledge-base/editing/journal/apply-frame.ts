import { numberOrZero } from '@/platform/read-value';
import { recordOrUndefined } from '../../api/result';
import { textIn, type EditCommit, type EditFrame, type Fields } from './frames';
import { canBeSameStep, type EditJournal } from './journal';
import { lastTurnEntry, readEntries, type EditEvent } from './log-entry';
import { applyQuestionFrame, applyQuestionClosedFrame, questionsFromRecords } from './questions';
import { applyDeltaFrame, applyStreamFrame, deltasInSnapshot, streamFromSnapshot } from './streamed-text';
import { isEdit } from './tools';

/** Applies a message of the service to the journal. Returns null if entries before it are missing: a new snapshot is needed. */
export function applyFrame(journal: EditJournal, frame: EditFrame): EditJournal | null {
  switch (frame.type) {
    case 'snapshot':
      return applySnapshot(journal, frame);
    case 'event':
      return applyEvent(journal, readEntries([frame['event']])[0]);
    case 'assistant-stream':
      return {
        ...journal,
        attempt: applyStreamFrame(journal.attempt, recordOrUndefined(frame['frame']) ?? {}),
      };
    case 'assistant-delta':
      return applyDeltaFrame(journal, frame);
    case 'assistant-question':
      return applyQuestionFrame(journal, frame);
    case 'assistant-question-closed':
      return applyQuestionClosedFrame(journal, frame);
    case 'edit.commit':
      return sameScope(journal, frame) ? applyCommit(journal, frame) : journal;
    default:
      return journal;
  }
}

const canBeSame = (own: string | null, received: unknown) => !own || !received || own === textIn(received);
/** Whether a frame belongs to the conversation; a missing id can be any. */
export const sameScope = ({ role, sessionId }: EditJournal, frame: EditFrame): boolean =>
  canBeSame(role, frame['role']) && canBeSame(sessionId, frame['sessionId']);

/** Adds the next entry to the log; ignores earlier ones. */
function applyEvent(journal: EditJournal, entry: EditEvent | undefined): EditJournal | null {
  const { lastSeq } = journal;
  if (!entry || entry.seq <= lastSeq) return journal;
  if (lastSeq > 0 && entry.seq > lastSeq + 1) return null;
  const visible = entry.isHidden ? [] : [entry];
  const next: EditJournal = {
    ...journal,
    lastSeq: entry.seq,
    entries: [...journal.entries, ...visible],
    questions: questionsFromRecords(journal.questions, visible),
  };
  switch (entry.type) {
    case 'turn/start':
      return { ...next, running: true, turn: entry.turn ?? next.turn };
    case 'turn/end':
      return { ...next, running: false, turn: entry.turn ?? next.turn };
    case 'assistant/message':
      return withoutStreamedText(next, entry);
    default:
      return next;
  }
}

/** Removes the streamed text of a message that the log now contains. */
function withoutStreamedText(journal: EditJournal, message: EditEvent): EditJournal {
  const { attempt, deltas } = journal;
  return {
    ...journal,
    attempt: attempt && canBeSameStep(attempt, message) ? null : attempt,
    deltas: deltas.filter((delta) => !canBeSameStep(delta, message)),
  };
}

/**
 * Returns the turn of a commit that arrives now. The frame does not name it, and can arrive shortly after the next turn has
 * started: it belongs to the previous turn if that has no commit yet and the running one has not edited anything.
 */
function commitPlacement(journal: EditJournal): number {
  const { entries, commits, running, turn, cursor, toolDescriptions } = journal;
  const start = entries.findLast(({ type }) => type === 'turn/start');
  // A turn that was already running at the last snapshot has not just started.
  if (!running || turn <= 1 || commits[turn - 1] || !start || start.seq <= cursor) return turn;
  const hasEdited = entries.some((entry) => entry.seq > start.seq && isEdit(entry, toolDescriptions));
  return hasEdited ? turn : turn - 1;
}

/** Adds a commit to its turn, or replaces the earlier one of the same turn. */
const applyCommit = (journal: EditJournal, frame: EditCommit): EditJournal => ({
  ...journal,
  commits: { ...journal.commits, [commitPlacement(journal)]: frame },
});

const MESSAGE_EVENTS = ['user/message', 'assistant/message', 'tool/call', 'tool/result'];

/** Reads a part of the log, from a snapshot or a response with older entries. */
function readLog({ records, hasMore }: Fields): Pick<EditJournal, 'entries' | 'hasMore' | 'oldestSeq'> {
  const entries = readEntries(records);
  return {
    entries: entries.filter(({ isHidden }) => !isHidden),
    hasMore: hasMore === true,
    oldestSeq: entries.find(({ type, seq }) => seq && MESSAGE_EVENTS.includes(type))?.seq ?? null,
  };
}

/** What the log tells about its last turn. Keeps the earlier state if the log contains neither its start nor its end. */
function lastTurnIn(
  entries: readonly EditEvent[],
  { running, turn }: EditJournal,
): Pick<EditJournal, 'running' | 'turn'> {
  const last = lastTurnEntry(entries);
  return last ? { running: last.type === 'turn/start', turn: last.turn ?? turn } : { running, turn };
}

/** Replaces the log by the end of the service's. Answers and commits stay, because the log does not contain them. */
function applySnapshot(journal: EditJournal, frame: EditFrame): EditJournal {
  const log = readLog(frame);
  const cursor = numberOrZero(frame['cursor']);
  const attempt = streamFromSnapshot(frame['assistantStream']);
  const { running, turn } = lastTurnIn(log.entries, journal);
  return {
    ...journal,
    ...log,
    ...deltasInSnapshot(frame, log.entries),
    cursor,
    lastSeq: Math.max(cursor, log.entries.at(-1)?.seq ?? 0),
    attempt,
    running: running || attempt !== null,
    turn: attempt?.turn ?? turn,
    questions: questionsFromRecords(journal.questions, log.entries),
  };
}

/** Adds older entries at the beginning of the log. */
export function prependHistory(journal: EditJournal, response: Fields): EditJournal {
  const older = readLog(response);
  const [first] = journal.entries;
  const added = first ? older.entries.filter(({ seq }) => seq < first.seq) : older.entries;
  const entries = [...added, ...journal.entries];
  return {
    ...journal,
    entries,
    hasMore: older.hasMore,
    oldestSeq: older.oldestSeq ?? journal.oldestSeq,
    ...lastTurnIn(entries, journal),
    questions: questionsFromRecords(journal.questions, entries),
  };
}
