import { recordOrUndefined } from '../../api/result';
import type { EditRecord } from './frames';
import type { EditJournal } from './journal';
import { questionsFromRecords } from './questions';
import { isMessage, seqOf } from './read-event';

/** The entries of the conversation's log, in their order. */

const bySeq = (a: EditRecord, b: EditRecord) => seqOf(a) - seqOf(b);
const recordsIn = (list: unknown): EditRecord[] =>
  (Array.isArray(list) ? (list as unknown[]) : []).filter((item): item is EditRecord =>
    Boolean(recordOrUndefined(item)?.['event'] ?? recordOrUndefined(item)?.['type']),
  );
export const sortedRecords = (list: unknown): EditRecord[] => recordsIn(list).toSorted(bySeq);

/** Position of the oldest message. */
export const oldestOf = (records: readonly EditRecord[]): number | null =>
  records.filter((record) => isMessage(record) && seqOf(record)).map(seqOf)[0] ?? null;

/** Adds older entries at the beginning. */
export function prependHistory(
  journal: EditJournal,
  { records: older, hasMore }: { records?: unknown; hasMore?: unknown },
): EditJournal {
  const knownSeqs = new Set(journal.records.map(seqOf));
  const added = recordsIn(older).filter((record) => !seqOf(record) || !knownSeqs.has(seqOf(record)));
  const records = [...added, ...journal.records].toSorted(bySeq);
  return {
    ...journal,
    records,
    hasMore: hasMore === true,
    oldestSeq: oldestOf(records),
    questions: { ...questionsFromRecords(records), ...journal.questions },
  };
}
