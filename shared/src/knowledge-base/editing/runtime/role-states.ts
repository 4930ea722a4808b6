import { createStore } from 'zustand';
import { OFFLINE } from '../error-texts';
import {
  createJournal,
  type EditJournal,
  type PendingMessage,
  type ToolPresentations,
} from '../journal/journal';
import { presentationsOf } from '../journal/tools';
import type { EditDraft } from '../request/draft';
import type { EditRole, EditRoleTarget } from '../roles';
import { reuseRows } from '../rows/reuse-rows';
import type { EditRow } from '../rows/row';
import { rowsOf } from '../rows/rows';
import type { RequestStorage } from '../storage';

/**
 * "failed": it is unknown whether there is a conversation; "resync": the service has lost its position in it, and
 * `EditRuntime.resync` restores it.
 */
type RolePhase = 'idle' | 'loading' | 'failed' | 'resync' | 'ready';

export type ConnectionStatus = 'idle' | 'connecting' | 'ready' | 'reconnecting' | 'offline' | 'reloading';

const CONNECTION_TEXTS: Partial<Record<ConnectionStatus, string>> = {
  connecting: '正在连接对话…',
  reconnecting: '连接断了，正在重连…',
  reloading: '正在重新同步…',
  offline: OFFLINE,
};

/** The conversation about one role (the wiki or a document), which continues while another one is visible. */
export interface EditRoleState {
  readonly phase: RolePhase;
  readonly journal: EditJournal;
  /** Derived from the journal. Empty before the first message; examples are shown then. */
  readonly rows: readonly EditRow[];
  readonly draft: EditDraft;
  /** A request is being sent. */
  readonly sending: boolean;
  /** Call ids of the questions whose answers are being sent. */
  readonly answering: readonly string[];
  readonly loadingOlder: boolean;
  /** '' for none. */
  readonly error: string;
  readonly connection: { readonly status: ConnectionStatus; readonly text: string };
}

/** The state of a panel. */
export interface EditState {
  /** The visible role and page; the panel shows `roles[target.role]`. */
  readonly target: EditRoleTarget | null;
  readonly open: boolean;
  /** The service does not offer editing. */
  readonly disabled: boolean;
  readonly roles: Partial<Record<EditRole, EditRoleState>>;
  /** A new value focuses the text field. */
  readonly focus: number;
}

/** Creates the state of a panel, with the functions that read and change it by role: the wiki or a document. */
export function createRoleStates(storage: RequestStorage, toast: (text: string) => void) {
  /** The names of the assistant's steps, once they are loaded. */
  let presentations: ToolPresentations | undefined;
  const store = createStore<EditState>(() => ({
    target: null,
    open: false,
    disabled: false,
    roles: {},
    focus: 0,
  }));

  const initialState = (role: EditRole): EditRoleState => ({
    phase: 'idle',
    journal: createJournal({ role, ...(presentations && { presentations }) }),
    rows: [],
    draft: storage.readDraft(role),
    sending: false,
    answering: [],
    loadingOlder: false,
    error: '',
    connection: { status: 'idle', text: '' },
  });
  const stateOf = (role: EditRole): EditRoleState => store.getState().roles[role] ?? initialState(role);
  const change = (role: EditRole, part: Partial<EditRoleState>): void => {
    const next = { ...stateOf(role), ...part };
    store.setState(({ roles }) => ({ roles: { ...roles, [role]: next } }));
  };
  const changeJournal = (role: EditRole, journal: EditJournal): void => {
    const { journal: before, rows } = stateOf(role);
    if (journal !== before) change(role, { journal, rows: reuseRows(rows, rowsOf(journal)) });
  };

  storage.onDraftChangedElsewhere(() => {
    for (const role of Object.keys(store.getState().roles) as EditRole[])
      change(role, { draft: storage.readDraft(role) });
  });

  return {
    store,
    storage,
    toast,
    stateOf,
    change,
    changeJournal,
    currentRole: (): EditRole | null => store.getState().target?.role ?? null,
    saveDraft(role: EditRole, draft: EditDraft): void {
      storage.writeDraft(role, draft);
      change(role, { draft });
    },
    setConnectionStatus: (role: EditRole, status: ConnectionStatus): void =>
      change(role, { connection: { status, text: CONNECTION_TEXTS[status] ?? '' } }),
    /** Time of the last message or heartbeat of each role's stream. Not in the store, because no component shows it. */
    lastPingAt: new Map<EditRole, number>(),
    /** Shows a sent message until the log contains it. */
    showPending: (role: EditRole, pendingUser: PendingMessage | null): void =>
      changeJournal(role, { ...stateOf(role).journal, pendingUser }),
    /** Shows why a request was refused, as a toast if the user has left the page. */
    showError(role: EditRole, error: string): void {
      change(role, { error });
      if (!store.getState().target) toast(`企业档案的修改没有发出：${error}`);
    },
    focusTextField: (): void => store.setState(({ focus }) => ({ focus: focus + 1 })),
    hasPresentations: (): boolean => presentations !== undefined,
    /** Sets the names of the assistant's steps for all roles. */
    setPresentations(list: unknown): void {
      presentations = presentationsOf(list);
      for (const role of Object.keys(store.getState().roles) as EditRole[])
        changeJournal(role, { ...stateOf(role).journal, presentations });
    },
  };
}
export type RoleStates = ReturnType<typeof createRoleStates>;
