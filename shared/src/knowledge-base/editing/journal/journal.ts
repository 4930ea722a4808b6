import type { EditRole } from '../roles';
import type { CommitFrame, EditRecord } from './frames';

/**
 * The client's copy of a role's conversation. Immutable.
 *
 * A turn is a request of the user with the assistant's work on it, which consists of steps. At the end of a turn the
 * service saves its changes (a commit), and then publishes them to the readers.
 */
export interface EditJournal {
  readonly tenantId: string | null;
  readonly role: EditRole | null;
  readonly sessionId: string | null;
  /** The service's position in the log at the last snapshot. */
  readonly cursor: number;
  /** `seq` of the newest entry. */
  readonly lastSeq: number;
  /** `seq` of the oldest loaded message. */
  readonly oldestSeq: number | null;
  /** The service has older entries. */
  readonly hasMore: boolean;
  /** The loaded entries of the log. */
  readonly records: readonly EditRecord[];
  /** Text that the assistant is writing, as blocks of an attempt. The service may send `deltas` instead. */
  readonly stream: EditAttemptStream | null;
  /** Text that the assistant is writing, by turn and step. */
  readonly deltas: Readonly<Record<string, EditDelta>>;
  /** Number of the last applied piece of text; unrelated to log positions. */
  readonly deltaSeq: number;
  /** The sent message, until the log contains it. */
  readonly pendingUser: PendingMessage | null;
  /** A commit has arrived, but its turn has not ended yet. */
  readonly saving: boolean;
  /** The assistant's questions by call id. One call can contain several. */
  readonly questions: Readonly<Record<string, EditQuestionState>>;
  /** Given answers by call id. The log does not contain them, and their questions may not be loaded. */
  readonly answers: Readonly<Record<string, readonly EditAnswer[]>>;
  /** The results of saving, at most one per turn. */
  readonly commits: readonly EditCommit[];
  /** The current turn's changes were published before its commit arrived. */
  readonly publishedThisTurn: boolean;
  readonly running: boolean;
  readonly turn: number | null;
  /** Titles for the assistant's steps. */
  readonly presentations: ToolPresentations;
}

export interface PendingMessage {
  text: string;
  time: number;
  /** Position in the log when it was sent; its copy comes later. */
  after: number;
}

export interface EditStreamBlock {
  blockType: string;
  text: string;
  hidden: boolean;
}
/** The streamed output of the assistant's current attempt. */
export interface EditAttemptStream {
  attemptId: string;
  revision: number;
  turn: number | null;
  step: number | null;
  startedAfterSeq?: number | null;
  blocks: Readonly<Record<number, EditStreamBlock>>;
  ended: boolean;
}
/** Streamed text of one step, sent as pieces to append. */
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
/** `selected` contains the labels of options, `custom` the typed text. */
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
  /** The question can no longer be answered. */
  resolved: boolean;
  /** Why it is resolved, if known. */
  closed: QuestionClosed | null;
  /** Received from the stream and not yet in the log. */
  pending?: boolean;
  seq?: number;
  turn?: number | null;
  step?: number | null;
}

export interface EditCommit extends CommitFrame {
  turn: number;
  /** Log position after which it is shown; null for the end. */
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
  deltaSeq: 0,
  pendingUser: null,
  saving: false,
  questions: {},
  answers: {},
  commits: [],
  publishedThisTurn: false,
  running: false,
  turn: null,
  presentations: {},
};
export const createJournal = (
  scope: Partial<Pick<EditJournal, 'tenantId' | 'role' | 'sessionId' | 'presentations'>> = {},
): EditJournal => ({ ...EMPTY, ...scope });
