import { act, renderHook, waitFor } from '@testing-library/react';
import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { useAgentContext } from '../store';
import { parkedForms } from '../state/forms';

/** Renders the agent store of a signed-in user; the returned function reads its current state. */
export async function renderAgentStore() {
  parkedForms.clear();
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
    if (!result.current.isReady) throw new Error('not ready yet');
  });
  return () => result.current.agents;
}

/** Runs an action and waits for the resulting updates. */
export const runAction = <Result>(action: () => Promise<Result>): Promise<Result> => act(action);
