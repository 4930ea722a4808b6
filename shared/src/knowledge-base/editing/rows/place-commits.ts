import { commitPlacement } from '../journal/commits';
import type { EditCommit, EditJournal } from '../journal/journal';
import { seqOf } from '../journal/read-event';
import { commitRowOf } from './commit-row';
import type { TurnAt } from './log-rows';
import { isUnanswered, rowSeq, type EditRow } from './row';

/** The log position after which a commit is shown: before the running turn, as long as that has edited nothing. */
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

/** The commits in their order, without those whose turn is not loaded. */
function visibleCommits({ commits, hasMore, records: [oldest] }: EditJournal): EditCommit[] {
  const first = hasMore && oldest ? seqOf(oldest) : 0;
  return commits
    .filter((commit) => anchorSeqOf(commit) >= first)
    .toSorted((a, b) => anchorSeqOf(a) - anchorSeqOf(b));
}

/** The index of the last row that belongs before the commit: up to its log position, of its turn, or an open question. */
function lastIndexBefore(
  rows: readonly EditRow[],
  { turn }: EditCommit,
  anchor: number | null,
  turnAt: TurnAt,
): number {
  const turnOfRow = (row: EditRow) => ('turn' in row && row.turn) || turnAt(rowSeq(row));
  return Math.max(
    anchor === null ? rows.length - 1 : rows.findLastIndex((row) => rowSeq(row) > 0 && rowSeq(row) <= anchor),
    turn > 0 ? rows.findLastIndex((row) => turnOfRow(row) === turn) : -1,
    // Questions of later turns do not belong to this commit.
    rows.findLastIndex((row) => isUnanswered(row) && (!turn || turnOfRow(row) <= turn)),
  );
}

/** Adds a row for each commit, after its turn's rows. */
export function addCommitRows(rows: EditRow[], journal: EditJournal, turnAt: TurnAt): void {
  /** Log position of the previous commit. */
  let previous = 0;
  for (const commit of visibleCommits(journal)) {
    const hasEdited = turnEditedKnowledge(rows, previous, commit);
    const anchor = clampedCommitAnchor(journal, commit);
    previous = Math.max(previous, anchor ?? 0);
    // A stopped turn without changes needs no row.
    if (commit.status === 'aborted' && !hasEdited) continue;
    rows.splice(lastIndexBefore(rows, commit, anchor, turnAt) + 1, 0, commitRowOf(commit));
  }
}
