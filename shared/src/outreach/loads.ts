import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { listOutreachAgents, OUTREACH_AGENT, type OutreachAgent } from './api';
import type { OutreachState } from './store';

export function createLoads(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const nextLoad = latestRun();

  /** Gives the answer when it failed; the old list then stays. */
  async function loadAgents(): Promise<ApiResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const isCurrent = nextLoad();
    store.setState({ isLoadingAgents: true });
    const answer = await listOutreachAgents();
    if (!isCurrent()) return null;
    store.setState({ isLoadingAgents: false });
    if (answer.error !== undefined) return answer;
    const { items, pool_tier } = answer.data;
    store.setState({
      // The service lists every agent of the organisation.
      agents: items.filter(({ agent_type }) => agent_type === OUTREACH_AGENT),
      poolTier: pool_tier ?? null,
    });
    return null;
  }

  return {
    loadAgents,
    async refreshAgents(): Promise<OutreachAgent[]> {
      const failure = await loadAgents();
      if (failure) showGlobalErrorNotice(failure);
      return failure ? [] : store.getState().agents;
    },
  };
}
