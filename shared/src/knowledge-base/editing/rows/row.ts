import type { EditAnswer, EditQuestion, QuestionClosed } from '../journal/journal';

/** The rows of the conversation. Unchanged rows stay the same object, so that only changed ones rerender. */
export type EditRow =
  | UserRow
  | AssistantRow
  | QuestionRow
  | ToolRow
  | NoticeRow
  | { kind: 'divider'; key: string; seq: number; text: string }
  | { kind: 'running'; key: 'running'; text: string }
  | CommitRow;

type RowTime = string | number | null;
type RowTone = 'success' | 'danger' | 'warning' | 'neutral';

export interface UserRow {
  kind: 'user';
  key: string;
  /** Missing while the message is pending. */
  seq?: number;
  /** The sent text, including quotes. */
  text: string;
  time: RowTime;
}
export interface AssistantRow {
  kind: 'assistant';
  key: string;
  /** 0 while it is streamed. */
  seq: number;
  turn: number | null;
  step: number | null;
  text: string;
  time: RowTime;
  streaming: boolean;
}
export interface QuestionRow {
  kind: 'question';
  key: string;
  seq: number;
  callId: string;
  questions: readonly EditQuestion[];
  answers: readonly EditAnswer[] | null;
  /** The question can no longer be answered. Without a reason in `closed`, it counts as answered. */
  resolved: boolean;
  closed: QuestionClosed | null;
  /** `closed` as a text for the user. */
  closedText: string | null;
  /** Received from the stream and not yet in the log. */
  pending: boolean;
  /** The conversation ended before it was answered. */
  stopped: boolean;
}
export interface ToolRow {
  kind: 'tool';
  key: string;
  seq: number;
  time: RowTime;
  callId: string;
  title: string;
  icon: string;
  toolKind: string | null;
  status: 'running' | 'done' | 'failed';
  failed: boolean;
  reason: string | null;
  /** Set for the last step while the assistant is thinking. */
  thinking: boolean;
}
export interface NoticeRow {
  kind: 'notice';
  key: string;
  seq: number;
  text: string;
  tone: RowTone;
  reason: string;
}
export type CommitAction = 'save' | 'retry' | 'adjust' | 'fix' | 'new-chat';
export interface CommitRow {
  kind: 'commit';
  key: string;
  turn: number;
  status: string;
  reason: string | null;
  tone: RowTone;
  icon: string;
  text: string;
  /** Details of a failure. */
  detail: string | null;
  extra: string | null;
  action: CommitAction | null;
  actionLabel: string | null;
  changes: unknown;
  revisionId: string | null;
  pages: number;
}

/** The row's position in the log; 0 if it is not from the log. */
export const rowSeq = (row: EditRow): number => ('seq' in row ? (row.seq ?? 0) : 0);
export const isUnanswered = (row: EditRow): boolean =>
  row.kind === 'question' && !row.resolved && !row.answers?.length;
