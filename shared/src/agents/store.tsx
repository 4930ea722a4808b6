import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';

/** The user's acquisition agents. */
export interface AgentState {
  loading: boolean;
}

const agents = defineAccountStore<AgentState>('an AgentProvider', 'useAgentContext', () => ({
  store: createStore(() => ({ loading: false })),
}));
export const AgentProvider = agents.Provider;
export const useAgentContext = agents.useContext;
