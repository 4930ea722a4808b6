import { useCallback, useRef, useState } from 'react';

/** Work that runs once at a time for each name; a second request for it is ignored. */
export function useBusy<Name extends string>() {
  const running = useRef(new Set<Name>());
  const [busy, setBusy] = useState<ReadonlySet<Name>>(new Set());
  const once = useCallback(async (name: Name, work: () => Promise<unknown>) => {
    if (running.current.has(name)) return;
    running.current.add(name);
    setBusy(new Set(running.current));
    try {
      await work();
    } finally {
      running.current.delete(name);
      setBusy(new Set(running.current));
    }
  }, []);
  return { busy, once };
}
