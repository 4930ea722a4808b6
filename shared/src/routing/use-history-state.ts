import { useMemo } from 'react';
import { useAuthContext } from '@/core/auth';

const historyState = () => window.history.state as Record<string, unknown> | null;

/**
 * Stores a page's state in its entry of the browser's history. Phones unload a page while the user is in
 * another app, and reload its address later. The state is stored per user, because the history outlives a
 * sign-out.
 */
export function useHistoryState<State extends object>(kind: string) {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useMemo(() => {
    const name = `${kind} ${userId}`;
    return {
      read: () => historyState()?.[name] as State | undefined,
      write: (state: State | undefined) =>
        window.history.replaceState({ ...historyState(), [name]: state }, ''),
    };
  }, [kind, userId]);
}
