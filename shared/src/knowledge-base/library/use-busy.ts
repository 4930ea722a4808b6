import { useCallback, useRef, useState } from 'react';

/** Runs one operation at a time per name; further requests with that name are ignored. */
export function useBusy<Name extends string>() {
  const running = useRef(new Set<Name>());
  const [busy, setBusy] = useState<ReadonlySet<Name>>(new Set());
  const runOnce = useCallback(async (name: Name, run: () => Promise<unknown>) => {
    if (running.current.has(name)) return;
    running.current.add(name);
    setBusy(new Set(running.current));
    try {
      await run();
    } finally {
      running.current.delete(name);
      setBusy(new Set(running.current));
    }
  }, []);
  return { busy, runOnce };
}
