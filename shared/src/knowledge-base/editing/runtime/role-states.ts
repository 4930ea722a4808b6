import { createStore } from 'zustand';
import { createJournal, type EditJournal } from '../journal/journal';
import { presentationsOf } from '../journal/tools';
import type { EditDraft } from '../quotes/quote';
import type { EditRole } from '../roles';
import { keepRows } from '../rows/keep-rows';
import { rowsOf } from '../rows/rows';
import type { EditRuntimeOptions, EditState, EditRoleBucket } from './contract';

/** The state of one panel, and the ways to change what belongs to a role. */
export function createRoleStates({ keep, toast }: Pick<EditRuntimeOptions, 'keep' | 'toast'>) {
  let hasLeft = false;
  const store = createStore<EditState>(() => ({
    target: null,
    open: false,
    disabled: false,
    roles: {},
    focus: 0,
  }));

  const first = (role: EditRole): EditRoleBucket => ({
    phase: 'idle',
    journal: createJournal({ role }),
    rows: [],
    draft: keep.read(role),
    sending: false,
    answering: [],
    loadingOlder: false,
    error: '',
    connection: { status: 'idle', text: '' },
  });
  const roleBucket = (role: EditRole): EditRoleBucket => store.getState().roles[role] ?? first(role);
  const change = (role: EditRole, part: Partial<EditRoleBucket>): void => {
    const next = { ...roleBucket(role), ...part };
    store.setState(({ roles }) => ({ roles: { ...roles, [role]: next } }));
  };

  return {
    store,
    roleBucket,
    change,
    /** Null once the panel is gone: a stream that is opened for it then would never be closed. */
    currentRole: (): EditRole | null => (hasLeft ? null : (store.getState().target?.role ?? null)),
    changeJournal(role: EditRole, journal: EditJournal): void {
      if (journal !== roleBucket(role).journal)
        change(role, { journal, rows: keepRows(roleBucket(role).rows, rowsOf(journal)) });
    },
    saveDraft(role: EditRole, draft: EditDraft): void {
      keep.write(role, draft);
      change(role, { draft });
    },
    /** What the user has sent was not taken: said where it stands, and to whoever has left the page meanwhile. */
    refuse(role: EditRole, error: string): void {
      change(role, { error });
      if (hasLeft) toast(`企业档案的修改没有发出：${error}`);
    },
    /** What has been written by now: another panel may have followed this one. */
    draftOf: (role: EditRole): EditDraft => (hasLeft ? keep.read(role) : roleBucket(role).draft),
    leave: (): void => void (hasLeft = true),
    hasLeft: (): boolean => hasLeft,
    takeFocus: (): void => store.setState(({ focus }) => ({ focus: focus + 1 })),
    /** The names of the assistant's steps, for every role. */
    name(list: unknown): void {
      const presentations = presentationsOf(list);
      for (const role of Object.keys(store.getState().roles) as EditRole[])
        this.changeJournal(role, { ...roleBucket(role).journal, presentations });
    },
  };
}
export type RoleStates = ReturnType<typeof createRoleStates>;
