import { createStore, type StoreApi } from 'zustand';
import type { PublishedFrame } from '../journal/frames';
import type { EditDraft } from '../request/draft';
import type { EditRole, EditTarget } from '../roles';
import type { RequestStorage } from '../storage';
import type { PanelState } from './state';
import { createRoleRuntime, type RoleActions, type RoleRuntime } from './role-runtime';

/**
 * One instance per window and owner of a knowledge base. It outlives the panel, so that requests continue. An action applies
 * to the role that is visible when it is called, even if another one is visible by the time the response arrives.
 */
export interface EditRuntime extends RoleActions {
  readonly store: StoreApi<PanelState>;
  /**
   * Sets the visible page and whether the panel is open. Connects when necessary; closing the panel keeps the
   * connection.
   */
  follow(view: { target: EditTarget | null; open: boolean }): void;
  /** Stores a changed draft. */
  updateDraft(draft: EditDraft): void;
  focusTextField(): void;
  /** Hides the panel. Requests continue, and the runtime can be used again. */
  leavePage(): void;
}

interface EditRuntimeOptions {
  storage: RequestStorage;
  /** Called when a page may have changed. */
  onPublished(event: PublishedFrame): void;
  toast(text: string): void;
}

export function createEditRuntime({ storage, onPublished, toast }: EditRuntimeOptions): EditRuntime {
  const panel = createStore<PanelState>(() => ({
    target: null,
    open: false,
    disabled: false,
    roles: {},
    focus: 0,
  }));
  const roles = new Map<EditRole, RoleRuntime>();
  function runtimeOf(role: EditRole): RoleRuntime {
    const runtime = roles.get(role) ?? createRoleRuntime({ panel, storage, toast }, role, onPublished);
    roles.set(role, runtime);
    return runtime;
  }
  storage.onDraftChangedElsewhere(() => {
    for (const runtime of roles.values()) runtime.reloadDraft();
  });

  function follow({ target, open }: Parameters<EditRuntime['follow']>[0]): void {
    const next = panel.getState().disabled ? null : target;
    const runtime = next && runtimeOf(next.role);
    panel.setState({ target: next, open: open && next !== null });
    for (const other of roles.values()) other.closeUnused();
    if (open) runtime?.connectIfClosed();
  }
  const visible = (): RoleRuntime | null => {
    const { target } = panel.getState();
    return target && runtimeOf(target.role);
  };
  return {
    store: panel,
    follow,
    updateDraft: (draft) => visible()?.saveDraft(draft),
    focusTextField: () => visible()?.focusTextField(),
    leavePage: () => follow({ target: null, open: false }),
    send: async () => visible()?.send(),
    stop: async () => visible()?.stop(),
    newChat: async () => visible()?.newChat(),
    resync: async () => visible()?.resync(),
    reconnect: async () => visible()?.reconnect(),
    answer: async (callId, answers) => visible()?.answer(callId, answers),
    loadOlder: async () => visible()?.loadOlder(),
    commitAction: async (action) => visible()?.commitAction(action),
  };
}
