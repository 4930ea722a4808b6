import { createStore } from 'zustand';
import { createJournal, type EditJournal } from '../journal/journal';
import { presentationsOf } from '../journal/tools';
import type { EditDraft } from '../quotes/quote';
import type { EditRole } from '../roles';
import { reuseRows } from '../rows/reuse-rows';
import { rowsOf } from '../rows/rows';
import type { EditRuntimeOptions, EditState, EditRoleBucket } from './contract';

/** Holds the state of a panel with the functions that change it by role. */
export function createRoleStates({ storage, toast }: Pick<EditRuntimeOptions, 'storage' | 'toast'>) {
  let isDisposed = false;
  const store = createStore<EditState>(() => ({
    target: null,
    open: false,
    disabled: false,
    roles: {},
    focus: 0,
  }));

  const initialBucket = (role: EditRole): EditRoleBucket => ({
    phase: 'idle',
    journal: createJournal({ role }),
    rows: [],
    draft: storage.readDraft(role),
    sending: false,
    answering: [],
    loadingOlder: false,
    error: '',
    connection: { status: 'idle', text: '' },
  });
  const roleBucket = (role: EditRole): EditRoleBucket => store.getState().roles[role] ?? initialBucket(role);
  const change = (role: EditRole, part: Partial<EditRoleBucket>): void => {
    const next = { ...roleBucket(role), ...part };
    store.setState(({ roles }) => ({ roles: { ...roles, [role]: next } }));
  };

  return {
    store,
    roleBucket,
    change,
    /** Null after the panel was closed, so that no stream is opened that would never be closed. */
    currentRole: (): EditRole | null => (isDisposed ? null : (store.getState().target?.role ?? null)),
    changeJournal(role: EditRole, journal: EditJournal): void {
      if (journal !== roleBucket(role).journal)
        change(role, { journal, rows: reuseRows(roleBucket(role).rows, rowsOf(journal)) });
    },
    saveDraft(role: EditRole, draft: EditDraft): void {
      storage.writeDraft(role, draft);
      change(role, { draft });
    },
    /** Shows why a request was refused, as a toast if the user has left the page. */
    showError(role: EditRole, error: string): void {
      change(role, { error });
      if (isDisposed) toast(`企业档案的修改没有发出：${error}`);
    },
    /** The current draft. After disposal it is read from the storage, because another panel may have changed it. */
    draftOf: (role: EditRole): EditDraft => (isDisposed ? storage.readDraft(role) : roleBucket(role).draft),
    dispose: (): void => void (isDisposed = true),
    isDisposed: (): boolean => isDisposed,
    takeFocus: (): void => store.setState(({ focus }) => ({ focus: focus + 1 })),
    /** Sets the names of the assistant's steps for all roles. */
    setPresentations(list: unknown): void {
      const presentations = presentationsOf(list);
      for (const role of Object.keys(store.getState().roles) as EditRole[])
        this.changeJournal(role, { ...roleBucket(role).journal, presentations });
    },
  };
}
export type RoleStates = ReturnType<typeof createRoleStates>;
