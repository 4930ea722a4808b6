import { useSyncExternalStore } from 'react';

const MINUTE = 60_000;
const listeners = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

const getCurrentMinute = (): number => Math.floor(Date.now() / MINUTE) * MINUTE;
/** Schedules the next update at the next full minute. */
function scheduleNextMinute(): void {
  timer = setTimeout(
    () => {
      for (const listener of listeners) listener();
      scheduleNextMinute();
    },
    MINUTE - (Date.now() % MINUTE) + 50,
  );
}
function subscribe(listener: () => void): () => void {
  if (!listeners.size) scheduleNextMinute();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (!listeners.size) clearTimeout(timer);
  };
}

/**
 * Returns a text that depends on the current time, such as "今天 09:05". It is computed every minute, and the component
 * renders only if the result changes. All callers share one timer.
 */
export const useTimeText = <Result extends string | number | null>(getText: () => Result): Result =>
  useSyncExternalStore(subscribe, getText);

/** The start of the current minute; renders every minute. */
export const useCurrentMinute = (): number => useTimeText(getCurrentMinute);
