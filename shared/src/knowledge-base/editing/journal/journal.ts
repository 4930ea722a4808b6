import type { EditRole } from '../roles';
import type { CommitFrame, EditRecord } from './frames';

/** The client's copy of one role's conversation. Nothing in it is ever changed in place. */
export interface EditJournal {
  readonly tenantId: string | null;
  readonly role: EditRole | null;
  readonly sessionId: string | null;
  /** The service's place in the log at the last snapshot. */
  readonly cursor: number;
  readonly lastSeq: number;
  /** Of the oldest message held. */
  readonly oldestSeq: number | null;
  /** The service has older ones. */
  readonly hasMore: boolean;
  readonly records: readonly EditRecord[];
  readonly stream: EditAttemptStream | null;
  /** Text that is being written, by turn and step; `delta` is the one touched last. */
  readonly deltas: Readonly<Record<string, EditDelta>>;
  readonly delta: EditDelta | null;
  readonly deltaSeq: number;
  /** What was just sent, until the service's copy arrives. */
  readonly pendingUser: PendingMessage | null;
  readonly saving: boolean;
  readonly questions: Readonly<Record<string, EditQuestionState>>;
  readonly answers: Readonly<Record<string, readonly EditAnswer[]>>;
  /** At most one a turn; `commit` is the one touched last. */
  readonly commits: readonly EditCommit[];
  readonly commit: EditCommit | null;
  readonly publishedThisTurn: boolean;
  readonly running: boolean;
  readonly turn: number | null;
  readonly presentations: ToolPresentations;
}

export interface PendingMessage {
  text: string;
  time: number;
  /** Only a copy that stands later in the log is this message. */
  after: number;
}

export interface EditStreamBlock {
  blockType: string;
  text: string;
  hidden: boolean;
}
/** One attempt of the assistant, as it writes. */
export interface EditAttemptStream {
  attemptId: string;
  revision: number;
  turn: number | null;
  step: number | null;
  startedAfterSeq?: number | null;
  blocks: Readonly<Record<number, EditStreamBlock>>;
  ended: boolean;
}
export interface EditDelta {
  text: string;
  time: number | null;
  seq: number;
  turn: number | null;
  step: number | null;
}

export interface EditQuestion {
  id: string;
  header: string | null;
  question: string;
  multiSelect: boolean;
  options: { label: string; description: string | null }[];
}
/** `selected` has the labels of the options, `custom` what was typed. */
export interface EditAnswer {
  id: string;
  selected: string[];
  custom?: string;
}
export type QuestionClosed = 'answered' | 'timeout' | 'cancelled';
export interface EditQuestionState {
  callId: string;
  questions: readonly EditQuestion[];
  answers: readonly EditAnswer[] | null;
  /** Answered, closed, or the assistant has gone on. */
  resolved: boolean;
  closed?: QuestionClosed | null;
  /** It was asked live. */
  pending?: boolean;
  seq?: number;
  turn?: number | null;
  step?: number | null;
}

export interface EditCommit extends CommitFrame {
  turn: number;
  /** The place in the log that it follows. */
  anchorSeq: number | null;
  published: boolean;
}

export type ToolPresentations = Readonly<Record<string, { title: string | null; kind: string | null }>>;

const EMPTY: EditJournal = {
  tenantId: null,
  role: null,
  sessionId: null,
  cursor: 0,
  lastSeq: 0,
  oldestSeq: null,
  hasMore: false,
  records: [],
  stream: null,
  deltas: {},
  delta: null,
  deltaSeq: 0,
  pendingUser: null,
  saving: false,
  questions: {},
  answers: {},
  commits: [],
  commit: null,
  publishedThisTurn: false,
  running: false,
  turn: null,
  presentations: {},
};
export const createJournal = (
  scope: Partial<Pick<EditJournal, 'tenantId' | 'role' | 'sessionId' | 'presentations'>> = {},
): EditJournal => ({ ...EMPTY, ...scope });
