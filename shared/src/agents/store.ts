import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The user's acquisition agents. */
export interface AgentState {
  loading: boolean;
}

const store = defineSimpleStore('an AgentProvider', 'useAgentContext', () =>
  createStore<AgentState>(() => ({ loading: false })),
);
export const AgentProvider = store.Provider;
export const useAgentContext = store.useContext;
