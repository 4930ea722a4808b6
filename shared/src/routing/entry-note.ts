import { useMemo } from 'react';
import { useAuthContext } from '@/core/auth';

const entryState = () => window.history.state as Record<string, unknown> | null;

/**
 * What a page is about, noted in its entry of the browser's history. Phones throw away a page whose user looks at another
 * app, and load its address anew. Whoever signs in next finds the same history, but none of these notes.
 */
export function useEntryNote<Note extends object>(kind: string) {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useMemo(() => {
    const name = `${kind} ${userId}`;
    return {
      read: () => entryState()?.[name] as Note | undefined,
      write: (note: Note | undefined) => window.history.replaceState({ ...entryState(), [name]: note }, ''),
    };
  }, [kind, userId]);
}
