import { useCallback, useSyncExternalStore } from 'react';

/** A timer rests while the computer sleeps, so that one for hours would end as much later. */
const LONGEST_WAIT_MS = 60_000;

/** Whether a moment is still to come; when it is there, the screen hears of it. */
export function useIsBefore(moment: number): boolean {
  const follow = useCallback(
    (listener: () => void) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      const wait = () => {
        const left = moment - Date.now();
        if (left > 0) timer = setTimeout(wait, Math.min(left, LONGEST_WAIT_MS));
        else listener();
      };
      wait();
      return () => clearTimeout(timer);
    },
    [moment],
  );
  return useSyncExternalStore(follow, () => Date.now() < moment);
}
