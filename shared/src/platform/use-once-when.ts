import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Runs a callback once each time `isTrue` becomes true. A plain effect would also run when a hidden `Activity` becomes
 * visible again.
 */
export function useOnceWhen(isTrue: boolean, callback: () => void): void {
  const isDone = useRef(false);
  const run = useEffectEvent(callback);
  useEffect(() => {
    if (isTrue && !isDone.current) run();
    isDone.current = isTrue;
  }, [isTrue]);
}
