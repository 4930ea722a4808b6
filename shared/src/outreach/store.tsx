import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import type { OutreachAgent, PoolTier } from './api';

export type { OutreachAgent } from './api';

/** The user's outreach assistants. */
export interface OutreachState {
  agents: OutreachAgent[];
  isLoadingAgents: boolean;
  /** How many customers the user's tier lets an assistant follow. */
  poolTier: PoolTier | null;
  refreshAgents(): Promise<OutreachAgent[]>;
}

const outreach = defineAccountStore<OutreachState>('OutreachProvider', 'useOutreachContext', (auth) => {
  const loads = onFirstUse(async () => (await import('./loads')).createLoads(store, auth));
  const store: StoreApi<OutreachState> = createStore(() => ({
    agents: [],
    isLoadingAgents: false,
    poolTier: null,
    refreshAgents: async () => (await loads()).refreshAgents(),
  }));
  // At the start the shell already says that the service is away.
  return { store, load: async () => !(await (await loads()).loadAgents()) };
});
export const OutreachProvider = outreach.Provider;
export const useOutreachContext = outreach.useContext;
