import { useCallback, useSyncExternalStore } from 'react';

/** Timers stop while the computer sleeps, so long times are split into short timers. */
const MAX_TIMER_MS = 60_000;

/** Whether a time is in the future; renders when it is reached. */
export function useIsBefore(moment: number): boolean {
  const subscribe = useCallback(
    (listener: () => void) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      const wait = () => {
        const left = moment - Date.now();
        if (left > 0) timer = setTimeout(wait, Math.min(left, MAX_TIMER_MS));
        else listener();
      };
      wait();
      return () => clearTimeout(timer);
    },
    [moment],
  );
  return useSyncExternalStore(subscribe, () => Date.now() < moment);
}
