import { normalizeTendataRecordSize } from '@/design/values/customs-record';
import { normalizeTendataRecord, type TendataRecord } from '@/conversation/results/customs-record';

/** One lookup as shown; a round of size 0 found nothing new. */
export interface TendataRound {
  /** Counted from 1. */
  round: number;
  /** How many records the lookup announced. */
  size: number;
  records: TendataRecord[];
  /** It announced records, and none of them has arrived yet. */
  awaitingRecords: boolean;
}

/**
 * The sizes count records as they came, readable or not. So the list is cut first and each round normalised after:
 * one unreadable record costs its round a line and shifts no other round.
 */
export function splitTendataRecordsByRound(records: readonly unknown[], rawSizes: unknown): TendataRound[] {
  const sizes = normalizeTendataRecordSize(records, rawSizes);
  const announced = sizes.reduce((sum, size) => sum + size, 0);
  if (records.length > announced && sizes.length) sizes.push(records.length - announced);
  let from = 0;
  return sizes.map((size, at) => {
    const part = records.slice(from, from + size);
    const awaitingRecords = size > 0 && from >= records.length;
    from += size;
    const readable = part.map(normalizeTendataRecord).filter((record) => record !== null);
    return { round: at + 1, size, records: readable, awaitingRecords };
  });
}
