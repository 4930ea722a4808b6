import type { CommitFrame, EditEvent, PublishedFrame } from './frames';
import type { EditCommit, EditJournal, ToolPresentations } from './journal';
import { countIn, dataOf, eventOf, seqOf, surfaceVisible, textIn } from './read-event';
import { describeToolCall } from './tools';

/**
 * Commits are the results of saving a turn's changes. A commit does not name its turn and can arrive after the next turn has
 * started. The client assigns it to the running turn if that has edited something, else to the previous one.
 */

/** Whether the frame belongs to the journal's conversation. Missing fields match everything. */
export function sameScope(journal: EditJournal, frame: CommitFrame | PublishedFrame): boolean {
  return (['tenantId', 'role', 'sessionId'] as const).every(
    (name) => !journal[name] || !frame[name] || journal[name] === textIn(frame[name]),
  );
}

interface Placement {
  turn: number;
  /** Log position after which the commit is shown. */
  anchorSeq: number | null;
}
const isEdit = (event: EditEvent, presentations: ToolPresentations): boolean =>
  event.type === 'tool/call' &&
  surfaceVisible(event) &&
  describeToolCall(dataOf(event), presentations).kind === 'edit';

/** Returns the turn that a commit arriving now belongs to. */
export function commitPlacement({ records, presentations, turn }: EditJournal): Placement {
  const events = records.map(eventOf);
  const startIndex = events.findLastIndex(({ type }) => type === 'turn/start');
  const started = events[startIndex];
  const ended = events.findLast(({ type }) => type === 'turn/end');
  const isRunning = started && ended && seqOf(started) > seqOf(ended);
  const hasEdited = events.slice(startIndex + 1).some((event) => isEdit(event, presentations));
  return isRunning && !hasEdited
    ? { turn: countIn(dataOf(ended)['turn']) ?? turn ?? 0, anchorSeq: seqOf(ended) }
    : { turn: turn ?? 0, anchorSeq: Math.max(0, ...events.map(seqOf)) || null };
}

/** Adds a commit to its turn, or replaces the earlier one of the same turn. */
export function applyCommit(
  journal: EditJournal,
  frame: CommitFrame,
): { journal: EditJournal; commit: EditCommit } {
  const placement = commitPlacement(journal);
  const hasCommit = journal.commits.some(({ turn }) => turn === placement.turn);
  // If the previous turn already has its commit, this one belongs to the running turn, even if that has edited nothing.
  const { turn, anchorSeq } =
    hasCommit && journal.running && placement.turn !== journal.turn
      ? { turn: journal.turn ?? 0, anchorSeq: journal.lastSeq }
      : placement;
  const published = journal.publishedThisTurn || frame.published === true;
  const commit: EditCommit = { ...frame, turn, anchorSeq, published };
  const index = journal.commits.findIndex((entry) => entry.turn === turn);
  const commits = index < 0 ? [...journal.commits, commit] : journal.commits.with(index, commit);
  return {
    journal: { ...journal, commits, publishedThisTurn: false, saving: journal.running },
    commit,
  };
}

/** Marks the current turn's commit as published. */
export function applyPublished(journal: EditJournal): EditJournal {
  const isCurrent = ({ turn }: EditCommit) => turn === (journal.turn ?? 0);
  const commits = journal.commits.map((entry) => (isCurrent(entry) ? { ...entry, published: true } : entry));
  return { ...journal, commits, publishedThisTurn: true };
}

/** Moves a turn's commit to the end of the turn. */
export function updateCommitAnchor(
  journal: EditJournal,
  turn: number | null,
  anchorSeq: number,
): EditJournal {
  const commits = journal.commits.map((commit) => (commit.turn === turn ? { ...commit, anchorSeq } : commit));
  return { ...journal, commits };
}
