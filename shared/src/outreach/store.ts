import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

export interface OutreachAgent {
  id: number;
  name: string;
  avatar_url: string | null;
}

/** The user's outreach assistants. */
export interface OutreachState {
  agents: OutreachAgent[];
  refreshAgents(): Promise<void>;
}

const store = defineSimpleStore('OutreachProvider', 'useOutreachContext', () =>
  createStore<OutreachState>(() => ({ agents: [], refreshAgents: async () => {} })),
);
export const OutreachProvider = store.Provider;
export const useOutreachContext = store.useContext;
