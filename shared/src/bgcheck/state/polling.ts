import type { StoreApi } from 'zustand';
import { isInProgress, isActiveRecord } from '../rules/active';
import type { Checks } from './types';

const SLOW_MS = 5000;
const FAST_MS = 2000;

/** Whether a check may be active; also true if the list could not be loaded. */
const hasActiveChecks = ({ queue, records, pendingChats, hasFailed }: Checks): boolean =>
  hasFailed ||
  (queue !== null && (queue.active_task_count > 0 || queue.used_companies > 0)) ||
  (records ?? []).some(isActiveRecord) ||
  pendingChats.length > 0;

/** Whether the visible list contains running checks. */
const isProgressVisible = ({ view, records }: Checks): boolean =>
  view === 'home' && (records ?? []).some(isInProgress);

/** Polls queue and records while checks are active and the window is visible. Returns a function that stops it. */
export function startPolling(
  store: StoreApi<Checks>,
  { poll, pollQueue }: Record<'poll' | 'pollQueue', () => void>,
): () => void {
  const slow = {
    every: SLOW_MS,
    isActive: hasActiveChecks,
    tick: () => {
      pollQueue();
      poll();
    },
  };
  const pollers = [
    slow,
    {
      every: FAST_MS,
      isActive: (state: Checks) => isProgressVisible(state) || state.pendingChats.length > 0,
      tick: () => {
        const state = store.getState();
        if (isProgressVisible(state)) poll();
        if (state.pendingChats.length) pollQueue();
      },
    },
  ];
  const timers = new Map<(typeof pollers)[number], ReturnType<typeof setInterval>>();
  const adjust = () => {
    const state = store.getState();
    for (const poller of pollers) {
      const isActive = poller.isActive(state);
      const timer = timers.get(poller);
      if (!isActive && timer !== undefined) {
        clearInterval(timer);
        timers.delete(poller);
      } else if (isActive && timer === undefined) {
        const tick = () => document.hidden || poller.tick();
        timers.set(poller, setInterval(tick, poller.every));
      }
    }
  };
  adjust();
  const unsubscribe = store.subscribe(adjust);
  const handleVisibility = () => {
    if (!document.hidden && timers.size) slow.tick();
  };
  document.addEventListener('visibilitychange', handleVisibility);
  return () => {
    unsubscribe();
    document.removeEventListener('visibilitychange', handleVisibility);
    for (const timer of timers.values()) clearInterval(timer);
  };
}
