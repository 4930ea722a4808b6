import { useCallback, useEffect, useLayoutEffect, useState } from 'react';

export type LoadState<Value> =
  | { status: 'loading' }
  | { status: 'failed' }
  | { status: 'loaded'; value: Value };
const LOADING = { status: 'loading' } as const;

/**
 * Loads what a key stands for. An answer for a key that has been left changes nothing, and a new key reads as
 * loading in the very draw that brings it. Without a key nothing is loaded. What failed is tried again once the computer
 * is back online.
 */
export function useLoadByKey<Value>(
  key: string | null,
  load: () => Promise<Value>,
): [state: LoadState<Value>, retry: () => void] {
  const [held, setHeld] = useState<{ key: string | null; state: LoadState<Value> }>({
    key: null,
    state: LOADING,
  });
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (key === null) return;
    let isCurrent = true;
    const settle = (state: LoadState<Value>) => {
      if (isCurrent) setHeld({ key, state });
    };
    load().then(
      (value) => settle({ status: 'loaded', value }),
      (error: unknown) => {
        console.error('Error loading messages:', error);
        settle({ status: 'failed' });
      },
    );
    return () => {
      isCurrent = false;
    };
    // oxlint-disable-next-line react/exhaustive-deps -- the key says what `load` loads
  }, [key, attempt]);
  const retry = useCallback(() => {
    setHeld({ key: null, state: LOADING });
    setAttempt((count) => count + 1);
  }, []);
  const state = held.key === key ? held.state : LOADING;
  const hasFailed = state.status === 'failed';
  // With the drawing that says so, or the very moment of coming back could be missed.
  useLayoutEffect(() => {
    if (!hasFailed) return;
    window.addEventListener('online', retry);
    return () => window.removeEventListener('online', retry);
  }, [hasFailed, retry]);
  return [state, retry];
}
