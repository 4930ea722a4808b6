import { useEffect, useEffectEvent, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { useOutreachContext } from '../../store';

/** Loads an assistant into the store's form. `retry` is set if that failed. Render the caller with the id as its `key`. */
export function useLoadedAgent(id: number | null) {
  const load = useOutreachContext((state) => state.loadAgentForEdit);
  // The form of a deleted assistant is gone before the drawer has closed.
  const isInForm = useOutreachContext(({ editor }) => editor?.recordId === id);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (id === null) return;
    let isCurrent = true;
    void load(id).then((wasLoaded) => {
      if (isCurrent) setState(wasLoaded ? 'loaded' : 'failed');
    });
    return () => {
      isCurrent = false;
    };
  }, [id, load, attempt]);
  const retry = () => {
    setState('loading');
    setAttempt(attempt + 1);
  };
  const isSignedIn = useAuthContext(({ isAuthenticated }) => isAuthenticated);
  const onSignIn = useEffectEvent(() => {
    if (state === 'failed') retry();
  });
  useEffect(() => {
    if (isSignedIn) onSignIn();
  }, [isSignedIn]);
  return { isLoaded: state === 'loaded' && isInForm, retry: state === 'failed' ? retry : undefined };
}
