import { useCallback, useSyncExternalStore } from 'react';

/** Browsers keep no longer timer. */
const LONGEST_WAIT_MS = 2_147_483_647;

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
