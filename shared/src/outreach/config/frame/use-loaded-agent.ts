import { useEffect, useEffectEvent, useState } from 'react';
import { useOutreachContext } from '../../store';

/** Loads an assistant into the form; true once it is open. Ignores results after unmounting. */
export function useLoadedAgent(id: number | null, onFailed: () => void): boolean {
  const load = useOutreachContext((state) => state.loadAgentForEdit);
  const openedId = useOutreachContext(({ editor, isLoadingDetail }) =>
    isLoadingDetail ? null : (editor?.recordId ?? null),
  );
  const [loadedId, setLoadedId] = useState<number | null>(null);
  const handleFailure = useEffectEvent(onFailed);
  useEffect(() => {
    if (id === null) return;
    let isCurrent = true;
    void load(id).then((wasLoaded) => {
      if (!isCurrent) return;
      if (wasLoaded) setLoadedId(id);
      else handleFailure();
    });
    return () => {
      isCurrent = false;
    };
  }, [id, load]);
  return id !== null && loadedId === id && openedId === id;
}
