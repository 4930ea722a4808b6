import { randomBase36 } from '@/core/random-id';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { isRecord } from '@/platform/is-record';

const KEY = 'sw.checks.handed_in';
/** The same work after a day is meant to be checked anew. */
const LASTS_MS = 24 * 60 * 60 * 1000;
/** Typed text is kept for as long. */
const KEPT_MS = 30 * LASTS_MS;

interface HandedIn {
  /** The submission as JSON: equal submissions share a token. */
  work: string;
  token: string;
  /** When it was last sent. */
  at: number;
  /** When it was first sent. */
  since: number;
  /** The companies of a typed submission. */
  typed: readonly string[];
}

function parse(text: string | null): unknown[] {
  try {
    // Earlier versions kept a single submission.
    return [JSON.parse(text ?? '[]')].flat();
  } catch {
    return [];
  }
}
const read = (): HandedIn[] =>
  parse(readItemSync('localStorage', KEY)).flatMap((entry) => {
    if (!isRecord(entry)) return [];
    const { work, token, at, since = at, typed } = entry;
    if (typeof work !== 'string' || typeof token !== 'string') return [];
    if (typeof at !== 'number' || typeof since !== 'number' || Date.now() - at > KEPT_MS) return [];
    return [{ work, token, at, since, typed: Array.isArray(typed) ? (typed as string[]) : [] }];
  });
const write = (entries: readonly HandedIn[]) =>
  writeItemSync('localStorage', KEY, entries.length ? JSON.stringify(entries) : null);

/**
 * Submissions without an answer so far, those of all windows. They outlive a restart: the same one sent again carries the same
 * token, by which the service recognises it, so it is charged once.
 */
export const handedIn = {
  has: (work: unknown): boolean =>
    read().some((entry) => entry.work === JSON.stringify(work) && Date.now() - entry.at < LASTS_MS),
  /** The token to send this work with, which is remembered until `forget`. */
  tokenFor(work: unknown, typed: readonly string[] = []): string {
    const text = JSON.stringify(work);
    const at = Date.now();
    const all = read();
    const known = all.find((entry) => entry.work === text && at - entry.at < LASTS_MS);
    const { token, since } = known ?? { token: `bg-${at}-${randomBase36(8)}`, since: at };
    write([...all.filter((entry) => entry.work !== text), { work: text, token, at, since, typed }]);
    return token;
  },
  /** Typed submissions that name one of these companies. */
  withAnyOf: (names: readonly string[]): HandedIn[] =>
    read().filter(({ typed }) => typed.some((name) => names.includes(name))),
  forget: (...tokens: readonly string[]): void =>
    write(read().filter(({ token }) => !tokens.includes(token))),
};
