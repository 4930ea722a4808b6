import type { StoreApi } from 'zustand';
import type { PublishedFrame } from '../journal/frames';
import type { EditAnswer, EditJournal, PendingMessage } from '../journal/journal';
import type { EditDraft } from '../quotes/quote';
import type { EditRole, EditRoleTarget } from '../roles';
import type { CommitAction, EditRow } from '../rows/row';

/** "resync": the service has lost its position in the conversation; `EditRuntime.resync` restores it. */
type RolePhase = 'idle' | 'loading' | 'resync' | 'ready';

export type ConnectionStatus = 'idle' | 'connecting' | 'ready' | 'reconnecting' | 'offline' | 'resyncing';

/** The state of a role's conversation, which continues while another role is visible. */
export interface EditRoleBucket {
  readonly phase: RolePhase;
  readonly journal: EditJournal;
  /** Empty before the first message; examples are shown then. */
  readonly rows: readonly EditRow[];
  readonly draft: EditDraft;
  /** A request is being sent. Its text stays in the draft until the service has accepted it. */
  readonly sending: boolean;
  /** Call ids of the questions whose answers are being sent. */
  readonly answering: readonly string[];
  readonly loadingOlder: boolean;
  /** '' for none. */
  readonly error: string;
  readonly connection: { readonly status: ConnectionStatus; readonly text: string };
}

export interface EditState {
  /** The visible role and page; the panel shows `roles[target.role]`. */
  readonly target: EditRoleTarget | null;
  readonly open: boolean;
  /** The service does not offer editing. */
  readonly disabled: boolean;
  readonly roles: Partial<Record<EditRole, EditRoleBucket>>;
  /** A new value focuses the text field. */
  readonly focus: number;
}

/**
 * One instance per mounted panel. Late responses are written to the role that they belong to; an action applies to the
 * role that was visible when it was called.
 */
export interface EditRuntime {
  readonly store: StoreApi<EditState>;
  /**
   * Sets the visible page and whether the panel is open. Connects when necessary; closing the panel keeps the
   * connection.
   */
  follow(view: { target: EditRoleTarget | null; open: boolean }): void;
  /** Stores a changed draft. */
  updateDraft(draft: EditDraft): void;
  /** Sends the draft. */
  send(): Promise<void>;
  stop(): Promise<void>;
  newChat(): Promise<void>;
  resync(): Promise<void>;
  answer(callId: string, answers: readonly EditAnswer[]): Promise<void>;
  loadOlder(): Promise<void>;
  commitAction(action: CommitAction): Promise<void>;
  dispose(): void;
}

/** A request that the service has accepted but not started. Stored on the device. */
export interface AcceptedRequest {
  sent: EditDraft;
  sessionId: string | null;
  message: PendingMessage;
}

/** The request id of a request that the service accepted but never started: it is sent again as a new one. */
export const SEND_AS_NEW = '';

/**
 * A request that may have reached the service. Sent again with the same id, it is carried out only once. Stored on the
 * device.
 */
export interface UnconfirmedRequest {
  /** May be `SEND_AS_NEW`. */
  requestId: string;
  sent: EditDraft;
  text: string;
  sessionId: string | null;
  /** The log position before the request. */
  after: number;
}

export interface EditRuntimeOptions {
  /** Stores drafts and requests by role, for the owner of the knowledge base. */
  storage: {
    readDraft(role: EditRole): EditDraft;
    writeDraft(role: EditRole, draft: EditDraft): void;
    readAccepted(role: EditRole): AcceptedRequest | null;
    writeAccepted(role: EditRole, request: AcceptedRequest | null): void;
    readUnconfirmed(role: EditRole): UnconfirmedRequest | null;
    writeUnconfirmed(role: EditRole, request: UnconfirmedRequest | null): void;
  };
  /** Called after changes were published that the page may show, and when such an event may have been missed. */
  onPublished(event: PublishedFrame): void;
  toast(text: string): void;
}
