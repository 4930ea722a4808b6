import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Does something once each time that `isTrue` becomes true. An ordinary effect runs again whenever a hidden tab comes back.
 */
export function useOnceWhen(isTrue: boolean, work: () => void): void {
  const isDone = useRef(false);
  const run = useEffectEvent(work);
  useEffect(() => {
    if (isTrue && !isDone.current) run();
    isDone.current = isTrue;
  }, [isTrue]);
}
