import { act, renderHook, waitFor } from '@testing-library/react';
import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { useAgentContext } from '../store';
import { agentCreateSessionStore } from '../state/parked';

/** The agents of a user who has just signed in, as the client has them; gives their state of the moment. */
export async function agentStore() {
  agentCreateSessionStore.setState({ drafts: [] });
  const { result } = renderHook(
    () => ({
      agents: useAgentContext(),
      isReady: [
        useAuthContext((state) => state.isAuthenticated),
        useCreditContext((state) => state.creditLoaded),
        useNavigationContext((state) => state.userInfo !== null),
      ].every(Boolean),
    }),
    { wrapper: ClientStores },
  );
  await waitFor(() => {
    if (!result.current.isReady) throw new Error('not signed in yet');
  });
  return () => result.current.agents;
}

/** Lets a press and all that comes of it happen. */
export const press = <Result>(deed: () => Promise<Result>): Promise<Result> => act(deed);
