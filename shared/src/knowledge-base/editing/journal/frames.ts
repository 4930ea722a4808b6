/** The service's messages about an editing conversation. Any field may be missing. */

export type Fields = Record<string, unknown>;

/** One entry of a session's log; `seq` counts from 1 without gaps. */
export interface EditEvent {
  type?: string;
  seq?: number;
  time?: string | number;
  data?: Fields;
  surfaceOp?: unknown;
  error?: unknown;
}
/** Snapshots and history can contain wrapped entries. */
export type EditRecord = EditEvent & { event?: EditEvent };

export type EditFrame = { type?: string } & Fields;

/** The result of saving a turn's changes. */
export interface CommitFrame extends Fields {
  tenantId?: string | null;
  role?: string | null;
  sessionId?: string | null;
  /** "committed", "skipped", "failed", "noop", "stale" or "aborted". */
  status?: string;
  reason?: string | null;
  detail?: string | null;
  /** The changed files with their diffs, read by `rows/changes.ts`. */
  changes?: unknown;
  revisionId?: string | null;
  pages?: number;
  autoRetryOtherPage?: string | null;
  autoRetryStopped?: boolean;
  at?: string | number;
  published?: boolean;
}
/** Sent once saved changes are published. */
export interface PublishedFrame extends Fields {
  tenantId?: string | null;
  role?: string | null;
  sessionId?: string | null;
  kind?: string | null;
}
