import type { StoreApi } from 'zustand';
import { goesOn, isActiveRecord } from '../rules/active';
import type { Checks } from './types';

const SLOW_MS = 5000;
const FAST_MS = 2000;

/** Whether anything that was submitted goes on, or may: a list that could not be read does not tell. */
const isUnderWay = ({ queue, records, awaited, hasFailed }: Checks): boolean =>
  hasFailed ||
  (queue !== null && (queue.active_task_count > 0 || queue.used_companies > 0)) ||
  (records ?? []).some(isActiveRecord) ||
  awaited.length > 0;

/** Whether the user looks at a list in which something moves. */
const isWatched = ({ view, records }: Checks): boolean => view === 'home' && (records ?? []).some(goesOn);

/** Reads queue and records again and again while they change; gives the way to stop. */
export function keepPolling(
  store: StoreApi<Checks>,
  { poll, pollQueue }: Record<'poll' | 'pollQueue', () => void>,
): () => void {
  const clocks = [
    {
      every: SLOW_MS,
      runs: isUnderWay,
      tick: () => {
        pollQueue();
        poll();
      },
    },
    {
      every: FAST_MS,
      runs: (state: Checks) => isWatched(state) || state.awaited.length > 0,
      tick: () => {
        const state = store.getState();
        if (isWatched(state)) poll();
        if (state.awaited.length) pollQueue();
      },
    },
  ];
  const timers = new Map<(typeof clocks)[number], ReturnType<typeof setInterval>>();
  const adjust = () => {
    const state = store.getState();
    for (const clock of clocks) {
      if (clock.runs(state) === timers.has(clock)) continue;
      clearInterval(timers.get(clock));
      if (!timers.delete(clock)) timers.set(clock, setInterval(clock.tick, clock.every));
    }
  };
  adjust();
  const unsubscribe = store.subscribe(adjust);
  return () => {
    unsubscribe();
    for (const timer of timers.values()) clearInterval(timer);
  };
}
