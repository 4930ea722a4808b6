import { useEffect, useEffectEvent, useState } from 'react';
import { useOutreachContext } from '../../store';

/** Opens an assistant in the form; true once it is there. An answer that comes after the drawer has gone says nothing. */
export function useOpened(id: number | null, onFailed: () => void): boolean {
  const load = useOutreachContext((state) => state.loadAgentForEdit);
  const openedId = useOutreachContext(({ editor, isLoadingDetail }) =>
    isLoadingDetail ? null : (editor?.editingAgentId ?? null),
  );
  const [loadedId, setLoadedId] = useState<number | null>(null);
  const fail = useEffectEvent(onFailed);
  useEffect(() => {
    if (id === null) return;
    let isCurrent = true;
    void load(id).then((isThere) => {
      if (!isCurrent) return;
      if (isThere) setLoadedId(id);
      else fail();
    });
    return () => {
      isCurrent = false;
    };
  }, [id, load]);
  return id !== null && loadedId === id && openedId === id;
}
