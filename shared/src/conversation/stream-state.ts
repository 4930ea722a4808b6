import type {
  ChatId,
  ChatMessageFile,
  ComposerQuote,
  FileReference,
  InterruptResumeValue,
  MessageId,
} from './types';

type RecoveryPhase = 'idle' | 'checking' | 'sse_resuming' | 'syncing' | 'failed';

/** Where a chat's answer stands; one record a chat, replaced on every change. */
export interface SSEStreamState {
  isGenerating: boolean;
  isReconnecting: boolean;
  currentMid: MessageId | null;
  recoveryPhase: RecoveryPhase;
}
export const IDLE_STREAM_STATE: SSEStreamState = {
  isGenerating: false,
  isReconnecting: false,
  currentMid: null,
  recoveryPhase: 'idle',
};

/** Whether an answer is on its way. */
export const isBusyState = ({ isGenerating, isReconnecting }: SSEStreamState): boolean =>
  isGenerating || isReconnecting;

/** What a caller passes to open, resume or replay a chat's answer. */
export interface StreamStartOptions {
  chatId: ChatId;
  message?: string;
  accessToken: string;
  userId?: string | undefined;
  isResume?: boolean;
  forceFreshStream?: boolean;
  waitingMessageId?: string | null;
  /** The chat was made for this question: no other answer can run there. */
  opensChat?: boolean;
  files?: (ChatMessageFile | FileReference)[];
  resume_value?: InterruptResumeValue;
  message_id?: MessageId;
  is_tendata_enabled?: boolean;
  is_hunter_enabled?: boolean;
  contacts_choice?: string;
  execution_source?: string;
  quotes?: ComposerQuote[];
  mode?: 'normal' | 'replay';
  replayMessageId?: MessageId;
  /** Told once whether the service has taken what was sent; until then the composer keeps it. */
  onSettled?: ((accepted: boolean) => void) | undefined;
}
