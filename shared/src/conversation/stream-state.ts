import type {
  ChatId,
  ChatMessageFile,
  ComposerQuote,
  FileReference,
  InterruptResumeValue,
  MessageId,
  SearchOptions,
} from './types';

type RecoveryPhase = 'idle' | 'checking' | 'sse_resuming' | 'syncing' | 'failed';

/** The state of a chat's answer. Immutable: replaced on every change. */
export interface SSEStreamState {
  phase: Phase;
  isGenerating: boolean;
  isReconnecting: boolean;
  /** Id of the answer's message; until the service has announced it, of the user's message. */
  currentMid: MessageId | null;
  /** What the recovery does, or has done last. */
  recoveryPhase: RecoveryPhase;
}

const IDLE = { isGenerating: false, isReconnecting: false };
const STREAMING = { isGenerating: true, isReconnecting: false };
const RECONNECTING = { isGenerating: true, isReconnecting: true };
const PHASES = {
  idle: { ...IDLE, recoveryPhase: 'idle' },
  /** Requested or being streamed. */
  answering: { ...STREAMING, recoveryPhase: 'idle' },
  /** Interrupted; the next attempt is planned. */
  lost: { ...RECONNECTING, recoveryPhase: 'idle' },
  /** Asks whether the service is still answering. */
  checking: { ...RECONNECTING, recoveryPhase: 'checking' },
  /** Opens the stream again. */
  sse_resuming: { ...RECONNECTING, recoveryPhase: 'sse_resuming' },
  /** Being streamed after an interruption. */
  resumed: { ...STREAMING, recoveryPhase: 'sse_resuming' },
  /** Reads the stored messages. */
  syncing: { ...RECONNECTING, recoveryPhase: 'syncing' },
  /** The attempts have ended. The next contact with the service shows the outcome. */
  failed: { ...IDLE, recoveryPhase: 'failed' },
} as const satisfies Record<string, Omit<SSEStreamState, 'phase' | 'currentMid'>>;
/** Where a chat's answer stands. */
export type Phase = keyof typeof PHASES;

export const stateIn = (phase: Phase, currentMid: MessageId | null): SSEStreamState => ({
  phase,
  currentMid,
  ...PHASES[phase],
});
export const IDLE_STREAM_STATE = stateIn('idle', null);

/** Whether an answer is being generated or reconnected. */
export const isBusyState = ({ isGenerating, isReconnecting }: SSEStreamState): boolean =>
  isGenerating || isReconnecting;

/** The options to start, resume or replay a chat's answer. */
export interface StreamStartOptions extends SearchOptions {
  chatId: ChatId;
  message?: string;
  accessToken: string;
  userId?: string | undefined;
  /** Continues the stream of a running answer, instead of sending a message. */
  isResume?: boolean;
  /** With `isResume`: from the answer's start, not after the last received event. */
  forceFreshStream?: boolean;
  /** Id of the user's message, which waits in the list until the service has accepted it. */
  waitingMessageId?: string | null;
  /** The chat was created for this message, so no other answer can be running in it. */
  opensChat?: boolean;
  files?: (ChatMessageFile | FileReference)[];
  resume_value?: InterruptResumeValue;
  /** The answer to continue, after the user has answered its question. */
  message_id?: MessageId;
  quotes?: ComposerQuote[];
  /** "replay": the first-use tour's demo search, whose prepared answer costs nothing. */
  mode?: 'normal' | 'replay';
  replayMessageId?: MessageId;
  /** Called once: whether the service has accepted the message. Until then the composer keeps it. */
  onSettled?: ((accepted: boolean) => void) | undefined;
}
