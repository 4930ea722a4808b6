/** What the service sends about a conversation that edits the knowledge base. Anything in it may be missing. */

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
/** In snapshots and history an entry may come wrapped. */
export type EditRecord = EditEvent & { event?: EditEvent };

export type EditFrame = { type?: string } & Fields;

/** The result of saving what one turn has changed. */
export interface CommitFrame extends Fields {
  tenantId?: string | null;
  role?: string | null;
  sessionId?: string | null;
  /** "committed", "skipped", "failed", "noop", "stale" or "aborted". */
  status?: string;
  reason?: string | null;
  detail?: string | null;
  /** The files with their differences, as the service sends them. */
  changes?: unknown;
  revisionId?: string | null;
  pages?: number;
  autoRetryOtherPage?: string | null;
  autoRetryStopped?: boolean;
  at?: string | number;
  published?: boolean;
}
/** What was saved can be read. */
export interface PublishedFrame extends Fields {
  tenantId?: string | null;
  role?: string | null;
  sessionId?: string | null;
  kind?: string | null;
}
