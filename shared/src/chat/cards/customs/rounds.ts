import { normalizeTendataRecordSize } from '@/design/values/customs-record';
import { normalizeTendataRecord, type TendataRecord } from '@/conversation/results/customs-record';

/** The records of one lookup. A size of 0 means that it found nothing new. */
export interface TendataRound {
  /** Starts at 1. */
  round: number;
  /** Number of records that the lookup announced. */
  size: number;
  records: TendataRecord[];
  /** Records were announced, but none has arrived yet. */
  awaitingRecords: boolean;
}

/**
 * The sizes count raw records, readable or not. So the list is split first and normalised afterwards: an
 * unreadable record is missing from its own round, but does not shift the others.
 */
export function splitTendataRecordsByRound(records: readonly unknown[], rawSizes: unknown): TendataRound[] {
  // Without sizes, all records are one round.
  const sizes = normalizeTendataRecordSize(records, rawSizes);
  const announced = sizes.reduce((sum, size) => sum + size, 0);
  // Records beyond the announced ones are shown as a further round.
  if (records.length > announced) sizes.push(records.length - announced);
  let from = 0;
  return sizes.map((size, index) => {
    const part = records.slice(from, from + size);
    const awaitingRecords = size > 0 && from >= records.length;
    from += size;
    const readable = part.map(normalizeTendataRecord).filter((record) => record !== null);
    return { round: index + 1, size, records: readable, awaitingRecords };
  });
}
