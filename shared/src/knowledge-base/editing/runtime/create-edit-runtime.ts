import { createStore, type StoreApi } from 'zustand';
import type { EditDraft } from '../request/draft';
import type { EditRole, EditRoleTarget } from '../roles';
import { createRoleRuntime, type RoleActions, type RoleRuntime } from './role-runtime';
import type { EditState, PanelContext } from './role-store';

/**
 * One instance per window, signed-in user and owner of a knowledge base. It outlives the panel, so that requests continue. An action
 * applies to the role that is visible when it is called, even if another one is visible by the time the response arrives.
 */
export interface EditRuntime extends RoleActions {
  readonly panel: StoreApi<EditState>;
  /**
   * Sets the visible page. Connects to its conversation if the panel is open, or if a request was running when the client closed;
   * closing the panel keeps the connection.
   */
  setView(view: { target: EditRoleTarget | null; open: boolean }): void;
  /** Stores a changed draft. */
  updateDraft(draft: EditDraft): void;
  focusTextField(): void;
  /** Called when the page closes. Requests continue, and the runtime can be used again. */
  leavePage(): void;
}

export function createEditRuntime(options: Omit<PanelContext, 'panel'>): EditRuntime {
  const panel = createStore<EditState>(() => ({
    target: null,
    disabled: false,
    roles: {},
    focus: 0,
  }));
  const roles = new Map<EditRole, RoleRuntime>();
  function runtimeOf(role: EditRole): RoleRuntime {
    const runtime = roles.get(role) ?? createRoleRuntime({ ...options, panel }, role);
    roles.set(role, runtime);
    return runtime;
  }
  options.storage.onDraftChangedElsewhere(() => {
    for (const runtime of roles.values()) runtime.reloadDraft();
  });

  function setView({ target, open }: Parameters<EditRuntime['setView']>[0]): void {
    // If the service does not offer editing (`disabled`), the panel has nothing to show.
    const next = panel.getState().disabled ? null : target;
    const runtime = next && runtimeOf(next.role);
    panel.setState({ target: next });
    for (const each of roles.values()) each.disconnectIfLeft();
    runtime?.connectIfNeeded(open);
  }
  const visible = (): RoleRuntime | null => {
    const { target } = panel.getState();
    return target && runtimeOf(target.role);
  };
  return {
    panel,
    setView,
    updateDraft: (draft) => visible()?.saveDraft(draft),
    focusTextField: () => visible()?.focusTextField(),
    leavePage: () => setView({ target: null, open: false }),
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
