import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import { deepPatch } from './model/deep-patch';
import type { AgentEditor, AgentState } from './state/types';

export type { AgentEditor, AgentState } from './state/types';

const agents = defineAccountStore<AgentState>('an AgentProvider', 'useAgentContext', (auth) => {
  const work = onFirstUse(async () => (await import('./state/work')).createWork(store, auth));
  const change = (update: (editor: AgentEditor) => Partial<AgentEditor>) =>
    store.setState(({ editor }) => (editor ? { editor: { ...editor, ...update(editor) } } : {}));
  const store: StoreApi<AgentState> = createStore((set) => ({
    agents: [],
    isLoadingAgents: false,
    searchQuery: '',
    editor: null,
    isCreating: false,

    setSearchQuery: (searchQuery) => set({ searchQuery }),
    refreshAgents: async () => (await work()).refreshAgents(),
    deleteAgent: async (id) => (await work()).deleteAgent(id),
    copyAgent: async (id) => (await work()).copyAgent(id),

    openCreateModal: async () => (await work()).openCreateModal(),
    editAgent: async (id) => (await work()).editAgent(id),
    closeCreateModal: () => set({ editor: null }),
    updateCreateForm: (fields) => change(({ createForm }) => ({ createForm: deepPatch(createForm, fields) })),
    updateScheduleForm: (value) => change(() => ({ schedule: { state: 'ready', value } })),
    retrySchedule: async () => (await work()).retrySchedule(),
    // Both save the form as it stands at the press.
    createAgent: async () => {
      const { editor } = store.getState();
      return (await work()).createAgent(editor);
    },
    updateAgent: async () => {
      const { editor } = store.getState();
      return (await work()).updateAgent(editor);
    },
  }));
  // Nothing of the first screen shows them: their own list reads them.
  return { store };
});
export const AgentProvider = agents.Provider;
export const useAgentContext = agents.useContext;
