import { useCallback, useState, type ReactNode } from 'react';
import { createStore, type StoreApi } from 'zustand';
import { useAccountLoad, useAuthStore, type AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { createStoreContext } from '@/platform/store-context';
import { listOutreachAgents, OUTREACH_AGENT, type OutreachAgent, type PoolTier } from './api';

export type { OutreachAgent } from './api';

/** The user's outreach assistants. */
export interface OutreachState {
  agents: OutreachAgent[];
  isLoadingAgents: boolean;
  /** How many customers the user's tier lets an assistant follow. */
  poolTier: PoolTier | null;
  refreshAgents(): Promise<OutreachAgent[]>;
}

function createOutreachStore(auth: StoreApi<AuthContextValue>) {
  const nextLoad = latestRun();
  /** Gives the answer when it failed; the old list then stays. */
  async function load(): Promise<ApiResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const isCurrent = nextLoad();
    store.setState({ isLoadingAgents: true });
    const answer = await listOutreachAgents();
    if (!isCurrent()) return null;
    store.setState({ isLoadingAgents: false });
    if (answer.error) return answer;
    const { data, pool_tier } = answer.data ?? {};
    store.setState({
      // The service lists every agent of the organisation.
      agents: (data ?? []).filter(({ agent_type }) => agent_type === OUTREACH_AGENT),
      poolTier: pool_tier ?? null,
    });
    return null;
  }
  const store = createStore<OutreachState>((_, get) => ({
    agents: [],
    isLoadingAgents: false,
    poolTier: null,
    async refreshAgents() {
      const failure = await load();
      if (failure) showGlobalErrorNotice(failure);
      return failure ? [] : get().agents;
    },
  }));
  return { store, load };
}

const context = createStoreContext<OutreachState>('useOutreachContext must be used within OutreachProvider');
export const useOutreachContext = context.useContext;

export function OutreachProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [{ store, load }] = useState(() => createOutreachStore(auth));
  // At the start the shell already says that the service is away.
  useAccountLoad(useCallback(async () => (await load()) === null, [load]));
  return <context.Provider store={store}>{children}</context.Provider>;
}
