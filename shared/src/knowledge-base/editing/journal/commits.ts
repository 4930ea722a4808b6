import type { CommitFrame, PublishedFrame } from './frames';
import type { EditCommit, EditJournal } from './journal';
import { countIn, dataOf, eventOf, seqOf, surfaceVisible, textIn } from './read-event';
import { describeToolCall } from './tools';

/** The results of saving. One may arrive after its turn, when the next has begun. */

/** Whether both tell of one conversation; what either does not say differs in nothing. */
export function sameScope(journal: EditJournal, frame: CommitFrame | PublishedFrame): boolean {
  return (['tenantId', 'role', 'sessionId'] as const).every(
    (name) => !journal[name] || !frame[name] || journal[name] === textIn(frame[name]),
  );
}

interface Placement {
  turn: number;
  anchorSeq: number | null;
}
/** Where a result belongs that arrives now: to the turn before while the new one has changed nothing. */
export function commitPlacement(journal: EditJournal): Placement {
  let last: number | null = null;
  let started: { seq: number } | null = null;
  let ended: { seq: number; turn: number } | null = null;
  let hasEdited = false;
  for (const record of journal.records) {
    const event = eventOf(record);
    const seq = seqOf(record);
    last = Math.max(last ?? 0, seq) || null;
    if (event.type === 'turn/start') {
      started = { seq };
      hasEdited = false;
    }
    if (event.type === 'turn/end') ended = { seq, turn: countIn(dataOf(event)['turn']) ?? journal.turn ?? 0 };
    hasEdited ||=
      event.type === 'tool/call' &&
      surfaceVisible(event) &&
      describeToolCall(dataOf(event), journal.presentations).kind === 'edit';
  }
  return started && ended && started.seq > ended.seq && !hasEdited
    ? { turn: ended.turn, anchorSeq: ended.seq }
    : { turn: journal.turn ?? 0, anchorSeq: last };
}

export function applyCommit(
  journal: EditJournal,
  frame: CommitFrame,
): { journal: EditJournal; commit: EditCommit } {
  const arriving = commitPlacement(journal);
  const isTaken = journal.commits.some(({ turn }) => turn === arriving.turn);
  // A turn has one result: the next is that of the running turn, which need not have changed anything.
  const { turn, anchorSeq } =
    isTaken && journal.running && arriving.turn !== journal.turn
      ? { turn: journal.turn ?? 0, anchorSeq: journal.lastSeq }
      : arriving;
  const published = journal.publishedThisTurn || frame.published === true;
  const commit: EditCommit = { ...frame, turn, anchorSeq, published };
  const at = journal.commits.findIndex((one) => one.turn === turn);
  const commits = at < 0 ? [...journal.commits, commit] : journal.commits.with(at, commit);
  return {
    journal: { ...journal, commits, commit, publishedThisTurn: false, saving: journal.running },
    commit,
  };
}

export function applyPublished(journal: EditJournal): EditJournal {
  const isCurrent = ({ turn }: EditCommit) => turn === (journal.turn ?? 0);
  const commits = journal.commits.map((one) => (isCurrent(one) ? { ...one, published: true } : one));
  const commit = commits.findLast((one) => isCurrent(one) && one.status === 'committed') ?? journal.commit;
  return { ...journal, commits, commit, publishedThisTurn: true };
}

/** At the end of its turn a result moves behind everything that was said in it. */
export function updateCommitAnchor(
  journal: EditJournal,
  turn: number | null,
  anchorSeq: number,
): EditJournal {
  const moved = (one: EditCommit) => (one.turn === turn ? { ...one, anchorSeq } : one);
  const { commits, commit } = journal;
  return { ...journal, commits: commits.map(moved), commit: commit && moved(commit) };
}
