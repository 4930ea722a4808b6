import type { EditQuestionState } from '../journal/journal';

/** The rows of the conversation. Unchanged rows stay the same object, so that only changed ones rerender. */
export type EditRow =
  | UserRow
  | AssistantRow
  | QuestionRow
  | ToolRow
  | CommitRow
  /** Why a turn has not ended normally. */
  | (Row<'notice'> & { text: string })
  /** Here the service has summarized a long conversation. */
  | Row<'divider'>
  /** The assistant is thinking before its first call of a tool; after that, the call's row shows it. */
  | Row<'thinking'>;

interface Row<Kind extends string> {
  kind: Kind;
  key: string;
  turn: number;
}
type RowTime = string | number | null;

export interface UserRow extends Row<'user'> {
  /** Position in the log; null until the log contains the message. */
  seq: number | null;
  /** The sent text, including quotes. */
  text: string;
  time: RowTime;
}
export interface AssistantRow extends Row<'assistant'> {
  step: number | null;
  text: string;
  time: RowTime;
  streaming: boolean;
}
export interface QuestionRow extends Row<'question'>, Omit<EditQuestionState, 'state'> {
  /** "stopped": the turn ended before the question was answered. */
  state: EditQuestionState['state'] | 'stopped';
}
/** A call of a tool. */
export interface ToolRow extends Row<'tool'> {
  time: RowTime;
  title: string;
  /** Changes the knowledge base. */
  isEdit: boolean;
  /** "stopped": the turn ended first. */
  status: 'running' | 'done' | 'failed' | 'stopped';
  /** Why it has failed. */
  reason: string | null;
  /** Set for the last call while the assistant is thinking about what comes next. */
  thinking: boolean;
}
export type CommitAction = 'save' | 'retry' | 'adjust' | 'fix' | 'new-chat';
/** The result of saving a turn's changes. */
export interface CommitRow extends Row<'commit'> {
  status: string;
  text: string;
  /** Details of a failure. */
  detail: string | null;
  /** What the user can do after automatic attempts have failed. */
  advice: string | null;
  action: CommitAction | null;
  changes: unknown;
  revisionId: string | null;
  /** The number of changed pages; `changes` may list fewer. */
  pageCount: number;
}
