import type { EditJournal } from '../journal/journal';
import type { EditDraft } from '../request/draft';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole, EditRoleTarget } from '../roles';
import type { EditRow } from '../rows/row';

/** The state of a panel. */
export interface EditState {
  /** The visible role and page; the panel shows `roles[target.role]`. */
  readonly target: EditRoleTarget | null;
  /** The service does not offer editing. */
  readonly disabled: boolean;
  readonly roles: Partial<Record<EditRole, RoleState>>;
  /** A new value focuses the text field. */
  readonly focus: number;
}

/** The state of one role's conversation, which continues while another one is visible. */
export interface RoleState {
  /**
   * - "failed": the conversation could not be read.
   * - "resync": it cannot continue until the user lets the service restore it (`EditRuntime.resync`).
   * - "ready": also if there is no conversation yet.
   */
  readonly phase: 'loading' | 'failed' | 'resync' | 'ready';
  /** State of the event stream. "reloading": it is opened again because entries were missing. */
  readonly connection: 'idle' | 'connecting' | 'ready' | 'reconnecting' | 'reloading' | 'offline';
  readonly journal: EditJournal;
  /** The last sent request, until the journal contains it. */
  readonly pendingRequest: SendTicket | null;
  /** Derived from `journal` and `pendingRequest`. */
  readonly rows: readonly EditRow[];
  readonly draft: EditDraft;
  /** The id of the request that is being sent. */
  readonly sending: string | null;
  /** Call ids of the questions whose answers are being sent. */
  readonly answering: readonly string[];
  readonly loadingOlder: boolean;
  /** '' for none. */
  readonly error: string;
}
