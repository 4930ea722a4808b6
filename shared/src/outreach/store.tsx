import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { deepPatch } from '@/platform/deep-patch';
import { accountActions } from '@/core/auth/account-actions';
import type { OutreachForm } from './model/form';
import type { OutreachEditor, OutreachFormValues, OutreachState } from './state/types';

export type { OutreachEditor, OutreachState } from './state/types';

const outreach = defineAccountStore<OutreachState>('OutreachProvider', 'useOutreachContext', (auth) => {
  const loadActions = accountActions(async () =>
    (await import('./state/actions')).createActions(store, auth),
  );
  const change = (update: (editor: OutreachEditor) => Partial<OutreachEditor>) =>
    store.setState(({ editor }) => (editor ? { editor: { ...editor, ...update(editor) } } : {}));
  const changeForm = (update: (form: OutreachForm) => OutreachForm) =>
    change(({ values }) => ({ values: { ...values, form: update(values.form) } }));
  const store: StoreApi<OutreachState> = createStore((set) => ({
    agents: [],
    isLoadingAgents: false,
    agentsLoaded: false,
    agentsFailure: null,
    poolTier: null,
    editor: null,
    isLoadingDetail: false,
    onInvalidField: null,
    poolFillAgentIds: [],

    refreshAgents: async () => (await loadActions()).refreshAgents(),
    refreshAgentsInBackground: async () => (await loadActions()).refreshAgentsInBackground(),
    deleteAgent: async (id) => (await loadActions()).deleteAgent(id),
    copyAgent: async (id) => (await loadActions()).copyAgent(id),
    setAgentScheduleEnabled: async (id, enabled) =>
      (await loadActions()).setAgentScheduleEnabled(id, enabled),

    initCreateForm: async () => (await loadActions()).initCreateForm(),
    loadAgentForEdit: async (id) => (await loadActions()).loadAgentForEdit(id),
    updateForm: (fields) => changeForm((form) => ({ ...form, ...fields })),
    updatePromptSlots: (prompt_slots) => changeForm((form) => deepPatch(form, { prompt_slots })),
    applyDefaultPromptSlots: (prompt_slots) =>
      change(({ values, saved }) => ({
        values: deepPatch<OutreachFormValues>(values, { form: { prompt_slots } }),
        saved: deepPatch<OutreachFormValues>(saved, { form: { prompt_slots } }),
      })),
    updateScheduleSettings: (scheduleSettings) =>
      change(({ values }) => ({ values: deepPatch<OutreachFormValues>(values, { scheduleSettings }) })),
    discardEdits: async () => (await loadActions()).resetForm(store.getState().editor),
    refreshAgent: async () => (await loadActions()).refreshAgent(store.getState().editor),
    saveForm: async (onRetry) => {
      // Read before the first await: saves the form as it was when the user pressed the button.
      const { editor } = store.getState();
      return (await loadActions()).saveForm(editor, onRetry);
    },
    registerInvalidFieldHandler: (onInvalidField) => set({ onInvalidField }),

    fillPool: async (id, options) => (await loadActions()).fillPool(id, options),
    followPoolFill: async (id) => (await loadActions()).followPoolFill(id),
  }));
  // `loadAgents` shows no error: at the start the shell already reports that the service is unavailable.
  const load = async () => {
    const failure = await (await loadActions()).loadAgents();
    return !failure;
  };
  return { store, load };
});
export const OutreachProvider = outreach.Provider;
export const useOutreachContext = outreach.useContext;
/** For components that read the state only in event handlers. */
export const useOutreachStore = outreach.useStoreApi;
export const useOptionalOutreachStore = outreach.useOptionalStoreApi;
