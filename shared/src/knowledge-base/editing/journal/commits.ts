import type { EditCommit } from './frames';
import type { EditJournal, ToolDescriptions } from './journal';
import type { EditEvent } from './log-entry';
import { isEdit } from './tools';

/**
 * Returns the turn of a commit that arrives now. The frame does not name it, and can arrive after the next turn has
 * started: it belongs to the previous turn if that has no commit yet and the running one has not edited anything.
 */
function commitPlacement({ entries, commits, running, turn, toolDescriptions }: EditJournal): number {
  const isFromPreviousTurn =
    running && turn > 1 && !commits[turn - 1] && !hasEdited(entries, toolDescriptions);
  return isFromPreviousTurn ? turn - 1 : turn;
}
/** Whether the last turn has edited something. */
function hasEdited(entries: readonly EditEvent[], toolDescriptions: ToolDescriptions): boolean {
  const start = entries.findLastIndex(({ type }) => type === 'turn/start');
  return entries.slice(start + 1).some((entry) => isEdit(entry, toolDescriptions));
}

/** Adds a commit to its turn, or replaces the earlier one of the same turn. */
export const applyCommit = (journal: EditJournal, frame: EditCommit): EditJournal => ({
  ...journal,
  commits: { ...journal.commits, [commitPlacement(journal)]: frame },
});

/** Whether the running turn is about to end, because its commit has arrived. */
export const isSaving = ({ running, turn, commits }: EditJournal): boolean =>
  running && commits[turn] !== undefined;
