import { commitPlacement } from '../journal/commits';
import type { EditCommit, EditJournal } from '../journal/journal';
import { seqOf } from '../journal/read-event';
import { commitRowOf } from './commit-row';
import type { TurnAt } from './log-rows';
import { isUnanswered, rowSeq, type EditRow } from './row';

/** Moves a commit before the current turn if that has edited nothing. */
function clampedCommitAnchor(journal: EditJournal, { status, anchorSeq }: EditCommit): number | null {
  if (status !== 'committed' || anchorSeq === null) return anchorSeq;
  const placement = commitPlacement(journal);
  const isLate = placement.anchorSeq !== null && anchorSeq > placement.anchorSeq;
  return isLate && placement.turn !== journal.turn ? placement.anchorSeq : anchorSeq;
}

/** Whether the assistant has edited anything since the previous commit. */
const turnEditedKnowledge = (rows: readonly EditRow[], after: number, { anchorSeq }: EditCommit): boolean =>
  rows.some(
    (row) =>
      row.kind === 'tool' && row.toolKind === 'edit' && row.seq > after && row.seq <= (anchorSeq ?? Infinity),
  );

const anchorSeqOf = ({ anchorSeq }: EditCommit) => anchorSeq ?? Number.MAX_SAFE_INTEGER;

/** Adds a row for each commit, after its turn's rows. */
export function addCommitRows(rows: EditRow[], journal: EditJournal, turnAt: TurnAt): void {
  // Commits of turns that are not loaded are omitted.
  const [oldest] = journal.records;
  const first = journal.hasMore && oldest ? seqOf(oldest) : 0;
  /** Log position of the previous commit. */
  let handled = 0;
  for (const commit of journal.commits
    .filter((entry) => anchorSeqOf(entry) >= first)
    .toSorted((a, b) => anchorSeqOf(a) - anchorSeqOf(b))) {
    const hasEdited = turnEditedKnowledge(rows, handled, commit);
    const anchor = clampedCommitAnchor(journal, commit);
    handled = Math.max(handled, anchor ?? 0);
    // A stopped turn without changes needs no row.
    if (commit.status === 'aborted' && !hasEdited) continue;
    const turnOfRow = (row: EditRow) => ('turn' in row && row.turn) || turnAt(rowSeq(row));
    /** The row is added after the last of these. */
    const indexes = [
      anchor === null
        ? rows.length - 1
        : rows.findLastIndex((row) => rowSeq(row) > 0 && rowSeq(row) <= anchor),
      commit.turn > 0 ? rows.findLastIndex((row) => turnOfRow(row) === commit.turn) : -1,
      // Questions of later turns do not belong to this commit.
      rows.findLastIndex((row) => isUnanswered(row) && (!commit.turn || turnOfRow(row) <= commit.turn)),
    ];
    rows.splice(Math.max(...indexes) + 1, 0, commitRowOf(commit));
  }
}
