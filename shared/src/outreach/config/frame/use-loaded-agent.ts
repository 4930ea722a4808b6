import { useEffect, useState } from 'react';
import { useOutreachContext } from '../../store';

/** Loads an assistant into the form. `retry` is set if that failed. Ignores results after unmounting. */
export function useLoadedAgent(id: number | null) {
  const load = useOutreachContext((state) => state.loadAgentForEdit);
  const openedId = useOutreachContext(({ editor, isLoadingDetail }) =>
    isLoadingDetail ? null : (editor?.recordId ?? null),
  );
  const [outcome, setOutcome] = useState<{ id: number; wasLoaded: boolean } | null>(null);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (id === null) return;
    let isCurrent = true;
    void load(id).then((wasLoaded) => {
      if (isCurrent) setOutcome({ id, wasLoaded });
    });
    return () => {
      isCurrent = false;
    };
  }, [id, load, attempt]);
  const ended = outcome?.id === id ? outcome : null;
  const retry = () => {
    setOutcome(null);
    setAttempt(attempt + 1);
  };
  return {
    isLoaded: ended?.wasLoaded === true && openedId === id,
    retry: ended?.wasLoaded === false ? retry : undefined,
  };
}
