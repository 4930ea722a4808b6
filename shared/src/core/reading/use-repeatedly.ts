import { useEffect } from 'react';

/** Does something again and again, each time so long after the last time was done; with `null` not at all. */
export function useRepeatedly(work: () => Promise<unknown>, pauseMs: number | null): void {
  useEffect(() => {
    if (pauseMs === null) return;
    let isOn = true;
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      timer = setTimeout(() => void work().finally(() => isOn && wait()), pauseMs);
    };
    wait();
    return () => {
      isOn = false;
      clearTimeout(timer);
    };
  }, [work, pauseMs]);
}
