import { useSyncExternalStore } from 'react';

const MINUTE = 60_000;
const listeners = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

const thisMinute = (): number => Math.floor(Date.now() / MINUTE) * MINUTE;
/** The next full minute by the clock, also after the computer has slept. */
function waitForNext(): void {
  timer = setTimeout(
    () => {
      for (const listener of listeners) listener();
      waitForNext();
    },
    MINUTE - (Date.now() % MINUTE) + 50,
  );
}
function follow(listener: () => void): () => void {
  if (!listeners.size) waitForNext();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (!listeners.size) clearTimeout(timer);
  };
}

/**
 * What a text of the time says now, as in "今天 09:05": a screen that stays open overnight would call it today for ever.
 * Looked at every minute; the caller is drawn again only when it says something else. All who ask share one clock.
 */
export const useByTheClock = <Told extends string | number | null>(tell: () => Told): Told =>
  useSyncExternalStore(follow, tell);

/** The beginning of this minute, for what grows old while it is looked at. */
export const useThisMinute = (): number => useByTheClock(thisMinute);
