import type { EditRole } from '../roles';
import type { EditCommit } from './frames';
import type { EditEvent } from './log-entry';

/**
 * The client's copy of a role's conversation. Immutable.
 *
 * A turn is a request of the user with the assistant's work on it, which consists of steps: messages with calls of tools. At
 * the end of a turn the service saves its changes (a commit), and then publishes them to the readers.
 */
export interface EditJournal {
  readonly role: EditRole;
  /** The service's id of the conversation; null if there is none yet. */
  readonly sessionId: string | null;
  /** The loaded end of the log, without hidden entries. */
  readonly entries: readonly EditEvent[];
  /** The service has older entries. */
  readonly hasMore: boolean;
  /** Position of the oldest loaded message. A button above it loads earlier ones. */
  readonly oldestSeq: number | null;
  /** Position of the newest entry. If the next one does not follow it, a new snapshot is needed. */
  readonly lastSeq: number;
  /** The end of the log at the last snapshot. */
  readonly cursor: number;
  readonly running: boolean;
  /** The running turn, or the last one; 0 if unknown. */
  readonly turn: number;
  /** What the assistant is writing. The service sends it either as an attempt or as pieces of text (deltas). */
  readonly attempt: EditAttemptStream | null;
  /** One for each step, with all its pieces joined. */
  readonly deltas: readonly EditDelta[];
  /** Number of the last piece; unrelated to log positions. */
  readonly deltaSeq: number;
  /** By call id. */
  readonly questions: Readonly<Record<string, EditQuestionState>>;
  /** The results of saving, by turn. The log does not contain them. */
  readonly commits: Readonly<Record<number, EditCommit>>;
  readonly toolDescriptions: ToolDescriptions;
}

/** A step of a turn; null if unknown. */
export interface StepId {
  turn: number | null;
  step: number | null;
}
/** All that the assistant has written so far in a step, not only the last piece. */
export interface EditDelta extends StepId {
  text: string;
  time: number | null;
}
/** The output of one call of the assistant's model. A failed call may be repeated. */
export interface EditAttemptStream extends StepId {
  id: string;
  /** Increases with each piece of the output. */
  revision: number;
  /** The texts of its numbered blocks; null for reasoning, which is not shown. */
  blocks: Readonly<Record<number, string | null>>;
}

export interface EditQuestion {
  id: string;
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
/** The assistant asks one or more questions and waits for the answers. */
export interface EditQuestionState {
  callId: string;
  /** Position in the log when it arrived. */
  seq: number;
  questions: readonly EditQuestion[];
  /** Null if there are none, or if they were given while this window was not connected: the log does not contain them. */
  answers: readonly EditAnswer[] | null;
  state: 'open' | 'answered' | 'timeout' | 'cancelled';
}

/** Titles and kinds of the assistant's tools, by name. */
export type ToolDescriptions = ReadonlyMap<string, { title: string | null; kind: string | null }>;

export const createJournal = (
  conversation: Pick<EditJournal, 'role'> & Partial<Pick<EditJournal, 'sessionId' | 'toolDescriptions'>>,
): EditJournal => ({
  sessionId: null,
  entries: [],
  hasMore: false,
  oldestSeq: null,
  lastSeq: 0,
  cursor: 0,
  running: false,
  turn: 0,
  attempt: null,
  deltas: [],
  deltaSeq: 0,
  questions: {},
  commits: {},
  toolDescriptions: new Map(),
  ...conversation,
});

/** Whether the loaded log begins within its last turn, which can have more messages than a snapshot. */
export const isLastTurnCut = ({ entries, hasMore }: EditJournal): boolean =>
  hasMore && !entries.some(({ type }) => type === 'turn/start');

/** Whether both can be the same step; an unknown number can be any. */
export const canBeSameStep = (a: StepId, b: StepId): boolean =>
  (a.turn === null || b.turn === null || a.turn === b.turn) &&
  (a.step === null || b.step === null || a.step === b.step);

/** Whether the running turn is about to end, because its commit has arrived. */
export const isSaving = ({ running, turn, commits }: EditJournal): boolean =>
  running && commits[turn] !== undefined;
