import { textOrEmpty } from '@/platform/read-value';

/** The service's messages about an editing conversation. Any field may be missing. */

export type Fields = Record<string, unknown>;
export type EditFrame = { type?: string } & Fields;

/** The result of saving a turn's changes. */
export interface EditCommit extends Fields {
  /** "committed", "skipped", "failed", "noop", "stale" or "aborted". */
  status?: string;
  reason?: string | null;
  detail?: string | null;
  /** The changed files with their diffs, read by `rows/changes.ts`. */
  changes?: unknown;
  revisionId?: string | null;
  pages?: number;
  /** The page whose fault prevented saving, if it is not the edited one. */
  autoRetryOtherPage?: string | null;
  /** The assistant has tried to repair the fault, without success. */
  autoRetryStopped?: boolean;
  at?: string | number;
}

export const textIn = (value: unknown): string | null => textOrEmpty(value) || null;
/** Reads a positive number: a turn, step or log position, or a time; null if missing. */
export const numberIn = (value: unknown): number | null => (Number(value) > 0 ? Number(value) : null);
