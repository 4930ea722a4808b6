import type { EditAnswer, EditQuestion, QuestionClosed } from '../journal/journal';

/** What the conversation shows, from top to bottom. Equal rows stay the same record, so that only new ones redraw. */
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
  /** Missing while the message is on its way. */
  seq?: number;
  /** As it was sent, quotes included. */
  text: string;
  time: RowTime;
}
export interface AssistantRow {
  kind: 'assistant';
  key: string;
  /** 0 while it is being written. */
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
  resolved: boolean;
  closed: QuestionClosed | null;
  closedText: string | null;
  /** Asked live and not yet in the log. */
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
  /** The last step, while the assistant thinks about the next. */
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
  /** What else there is to say about a failure. */
  detail: string | null;
  extra: string | null;
  action: CommitAction | null;
  actionLabel: string | null;
  changes: unknown;
  revisionId: string | null;
  pages: number;
}
