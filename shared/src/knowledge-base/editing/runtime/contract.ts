import type { StoreApi } from 'zustand';
import type { PublishedFrame } from '../journal/frames';
import type { EditAnswer, EditJournal, PendingMessage } from '../journal/journal';
import type { EditDraft } from '../quotes/quote';
import type { EditRole, EditRoleTarget } from '../roles';
import type { CommitAction, EditRow } from '../rows/row';

/** "resync": the service has lost its place in the conversation; `resync` mends that. */
type RolePhase = 'idle' | 'loading' | 'resync' | 'ready';

export type ConnectionStatus = 'idle' | 'connecting' | 'ready' | 'reconnecting' | 'offline' | 'resyncing';

/** Everything about one role's conversation. It goes on while another role is on screen. */
export interface EditRoleBucket {
  readonly phase: RolePhase;
  readonly journal: EditJournal;
  /** Without any the role's examples are offered. */
  readonly rows: readonly EditRow[];
  readonly draft: EditDraft;
  /** A request is on its way to the service; its text stands in the draft until it has been accepted. */
  readonly sending: boolean;
  /** Questions whose answers are on their way. */
  readonly answering: readonly string[];
  readonly loadingOlder: boolean;
  /** '' when there is none. */
  readonly error: string;
  readonly connection: { readonly status: ConnectionStatus; readonly text: string };
}

export interface EditState {
  /** What is on screen; `roles[target.role]` is what the panel shows. */
  readonly target: EditRoleTarget | null;
  readonly open: boolean;
  /** The service does not offer editing: no entry any more. */
  readonly disabled: boolean;
  readonly roles: Partial<Record<EditRole, EditRoleBucket>>;
  /** Another number: the composer takes the focus. */
  readonly focus: number;
}

/**
 * One for each mounted panel. Whatever arrives late is written to the role that it belongs to; an action is meant for
 * the role on screen when it was called.
 */
export interface EditRuntime {
  readonly store: StoreApi<EditState>;
  /** What is on screen now, and whether the panel is open. Connects when it must; closing keeps the connection. */
  follow(view: { target: EditRoleTarget | null; open: boolean }): void;
  /** Typed, quoted or taken out. */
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

/** What the service has taken and not yet begun. */
export interface AcceptedRequest {
  sent: EditDraft;
  sessionId: string | null;
  message: PendingMessage;
}

/** Perhaps it has arrived. Under the same id it is carried out once, however often it is sent. */
export interface UnheardRequest {
  /** '' when the service has taken it and nothing came of it: sent again it is another request. */
  requestId: string;
  sent: EditDraft;
  text: string;
  sessionId: string | null;
  /** The conversation as it stood before. */
  after: number;
}

export interface EditRuntimeOptions {
  /** What has been written in each role, kept for the owner of the knowledge base. */
  keep: {
    read(role: EditRole): EditDraft;
    write(role: EditRole, draft: EditDraft): void;
    readAccepted(role: EditRole): AcceptedRequest | null;
    writeAccepted(role: EditRole, request: AcceptedRequest | null): void;
    readUnheard(role: EditRole): UnheardRequest | null;
    writeUnheard(role: EditRole, request: UnheardRequest | null): void;
  };
  /** Something was saved that the page may show; also called when something may have been missed. */
  onPublished(event: PublishedFrame): void;
  toast(text: string): void;
}
