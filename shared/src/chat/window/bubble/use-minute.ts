import { useSyncExternalStore } from 'react';

/** One clock for all rows: it ticks once a minute, and only while somebody reads it. */
const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;
let minute = 0;

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  timer ??= setInterval(() => {
    minute += 1;
    for (const tell of listeners) tell();
  }, 60_000);
  return () => {
    listeners.delete(listener);
    if (listeners.size) return;
    clearInterval(timer);
    timer = undefined;
  };
}

/** Redraws the caller every minute. */
export const useMinute = (): number => useSyncExternalStore(subscribe, () => minute);
