import type { StoreApi } from 'zustand';
import { createJournal, type EditJournal } from '../journal/journal';
import type { EditDraft } from '../request/draft';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole, EditRoleTarget } from '../roles';
import type { EditRow } from '../rows/row';
import { reuseRows, rowsOf } from '../rows/rows';
import type { RequestStorage } from '../storage';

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

/** What the roles of a panel share. */
export interface PanelContext {
  readonly panel: StoreApi<EditState>;
  readonly storage: RequestStorage;
  /** Called when a page of the role may have changed. */
  onPublished(role: EditRole): void;
  toast(text: string): void;
}

/** Reads and changes the state of a role. */
export interface RoleStore extends PanelContext {
  readonly role: EditRole;
  readonly state: RoleState;
  change(part: Partial<Omit<RoleState, 'rows'>>): void;
  /** Changes the draft and stores it. */
  saveDraft(draft: EditDraft): void;
  /** Shows why a request or an answer could not be sent, also as a toast if the user has left the page. */
  showError(text: string): void;
  isVisible(): boolean;
  /** Focuses the text field if the role is visible. */
  focusTextField(): void;
  /** Time of the last message or heartbeat. Not in the state, because no component shows it. */
  lastPingAt: number;
}

export function createRoleStore(context: PanelContext, role: EditRole): RoleStore {
  const { panel, storage, toast } = context;
  let state: RoleState = {
    phase: 'loading',
    connection: 'idle',
    journal: createJournal({ role }),
    pendingRequest: null,
    rows: [],
    draft: storage.readDraft(role),
    sending: null,
    answering: [],
    loadingOlder: false,
    error: '',
  };
  const updatePanel = () => panel.setState(({ roles }) => ({ roles: { ...roles, [role]: state } }));
  updatePanel();
  function change(part: Partial<RoleState>): void {
    // The rows show the journal and, below it, the sent request that it does not contain yet (`pendingRequest`).
    const { journal, pendingRequest, rows } = state;
    state = { ...state, ...part };
    if (state.journal !== journal || state.pendingRequest !== pendingRequest)
      state = { ...state, rows: reuseRows(rows, rowsOf(state.journal, state.pendingRequest)) };
    updatePanel();
  }
  const isVisible = () => panel.getState().target?.role === role;

  return {
    ...context,
    role,
    get state() {
      return state;
    },
    change,
    saveDraft(draft) {
      storage.writeDraft(role, draft);
      change({ draft });
    },
    showError(text) {
      change({ error: text });
      if (!panel.getState().target) toast(`企业档案的修改没有发出：${text}`);
    },
    isVisible,
    focusTextField() {
      if (isVisible()) panel.setState(({ focus }) => ({ focus: focus + 1 }));
    },
    lastPingAt: 0,
  };
}
