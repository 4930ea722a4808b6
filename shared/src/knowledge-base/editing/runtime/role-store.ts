import type { StoreApi } from 'zustand';
import { createJournal } from '../journal/journal';
import type { EditDraft } from '../request/draft';
import type { EditRole } from '../roles';
import { reuseRows } from '../rows/reuse-rows';
import { rowsOf } from '../rows/rows';
import type { RequestStorage } from '../storage';
import type { RoleState, EditState } from './state';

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
