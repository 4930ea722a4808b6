import { useEffect } from 'react';

/** Repeats `work`, with a pause after each run. `null` stops it. */
export function useRepeatedly(work: () => Promise<unknown>, pauseMs: number | null): void {
  useEffect(() => {
    if (pauseMs === null) return;
    let isActive = true;
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      timer = setTimeout(() => void work().finally(() => isActive && wait()), pauseMs);
    };
    wait();
    return () => {
      isActive = false;
      clearTimeout(timer);
    };
  }, [work, pauseMs]);
}
