import { randomBase36 } from '@/core/random-id';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { isRecord } from '@/platform/is-record';

const KEY = 'sw.checks.handed_in';
/** After this time an equal submission is a new one. */
const TOKEN_LIFETIME_MS = 24 * 60 * 60 * 1000;
/**
 * Entries are stored for longer, as long as drafts: before the user submits a draft's companies again, `started-elsewhere.ts`
 * checks whether they were started already.
 */
const STORED_MS = 30 * TOKEN_LIFETIME_MS;

/** Stored on the device, so fields keep their names. */
interface PendingSubmission {
  /** The submission as JSON; equal submissions share a token. */
  work: string;
  token: string;
  /** The time of the last attempt. */
  at: number;
  /** The time of the first attempt. */
  since: number;
  /** The names of the companies, if the user typed them; others are recognized by their record or row. */
  typed: readonly string[];
}

function parse(text: string | null): unknown[] {
  try {
    // Earlier versions stored a single submission.
    return [JSON.parse(text ?? '[]')].flat();
  } catch {
    return [];
  }
}
const read = (): PendingSubmission[] =>
  parse(readItemSync('localStorage', KEY)).flatMap((entry) => {
    if (!isRecord(entry)) return [];
    const { work, token, at, since = at, typed } = entry;
    if (typeof work !== 'string' || typeof token !== 'string') return [];
    if (typeof at !== 'number' || typeof since !== 'number' || Date.now() - at > STORED_MS) return [];
    return [{ work, token, at, since, typed: Array.isArray(typed) ? (typed as string[]) : [] }];
  });
const write = (entries: readonly PendingSubmission[]) =>
  writeItemSync('localStorage', KEY, entries.length ? JSON.stringify(entries) : null);

/**
 * Submissions without a response, from all windows, stored on the device. A retry sends the same token, even after a restart,
 * so that the service recognizes it and charges only once.
 */
export const pendingSubmissions = {
  has: (work: unknown): boolean =>
    read().some((entry) => entry.work === JSON.stringify(work) && Date.now() - entry.at < TOKEN_LIFETIME_MS),
  /** The token for this submission, stored until `forget` is called. */
  tokenFor(work: unknown, typed: readonly string[] = []): string {
    const text = JSON.stringify(work);
    const at = Date.now();
    const all = read();
    const existing = all.find((entry) => entry.work === text && at - entry.at < TOKEN_LIFETIME_MS);
    const { token, since } = existing ?? { token: `bg-${at}-${randomBase36(8)}`, since: at };
    write([...all.filter((entry) => entry.work !== text), { work: text, token, at, since, typed }]);
    return token;
  },
  /** Typed submissions that contain one of these companies. */
  withAnyOf: (names: readonly string[]): PendingSubmission[] =>
    read().filter(({ typed }) => typed.some((name) => names.includes(name))),
  forget: (...tokens: readonly string[]): void =>
    write(read().filter(({ token }) => !tokens.includes(token))),
};
