import { randomBase36 } from '@/core/random-id';
import { readNote, writeNote } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';

const KEY = 'sw.checks.handed_in';
/** Whoever hands in the same later means to have it checked anew. */
const LASTS_MS = 24 * 60 * 60 * 1000;

interface HandedIn {
  work: string;
  token: string;
  /** When it was last handed in. */
  at: number;
}
const isFresh = ({ at }: Pick<HandedIn, 'at'>): boolean => Date.now() - at < LASTS_MS;

function read(): HandedIn | null {
  const { work, token, at } = parseJsonObject(readNote('localStorage', KEY)) ?? {};
  const isWhole = typeof at === 'number' && typeof work === 'string' && typeof token === 'string';
  return isWhole ? { work, token, at } : null;
}

let last: HandedIn | null = null;
function keep(next: HandedIn | null): void {
  last = next;
  writeNote('localStorage', KEY, next && JSON.stringify(next));
}

/**
 * The work that was handed in last and not confirmed by an answer yet. It outlives the page and the window: whoever comes back
 * after a lost answer and hands the same in again is not charged again.
 */
export const handedIn = {
  /** When that was, however long ago: what was typed stays for weeks. */
  since(work: unknown): number | null {
    last ??= read();
    return last?.work === JSON.stringify(work) ? last.at : null;
  },
  is(work: unknown): boolean {
    const at = this.since(work);
    return at !== null && isFresh({ at });
  },
  /** By it the service knows the work: the same one until that is done, also in a window that stays open for days. */
  tokenFor(work: unknown): string {
    const known = this.is(work) && last ? last.token : `bg-${Date.now()}-${randomBase36(8)}`;
    keep({ work: JSON.stringify(work), token: known, at: Date.now() });
    return known;
  },
  forget: (): void => keep(null),
};
