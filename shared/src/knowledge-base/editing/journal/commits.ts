import type { EditCommit } from './frames';
import type { EditJournal } from './journal';
import { isEdit } from './tools';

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
export const applyCommit = (journal: EditJournal, frame: EditCommit): EditJournal => ({
  ...journal,
  commits: { ...journal.commits, [commitPlacement(journal)]: frame },
});

/** Whether the running turn is about to end, because its commit has arrived. */
export const isSaving = ({ running, turn, commits }: EditJournal): boolean =>
  running && commits[turn] !== undefined;
