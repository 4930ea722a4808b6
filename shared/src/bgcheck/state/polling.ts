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

/** Whether the visible list contains checks in progress. */
const isProgressVisible = ({ view, records }: Checks): boolean =>
  view === 'home' && (records ?? []).some(isInProgress);

/** Polls queue and records while checks are active and the window is visible. Returns a function that stops it. */
export function startPolling(
  { getState }: StoreApi<Checks>,
  { pollRecords, pollQueue }: Record<'pollRecords' | 'pollQueue', () => void>,
): () => void {
  const pollActive = () => {
    if (document.hidden || !hasActiveChecks(getState())) return;
    pollQueue();
    pollRecords();
  };
  const pollVisible = () => {
    if (document.hidden) return;
    const state = getState();
    if (isProgressVisible(state)) pollRecords();
    if (state.pendingChats.length) pollQueue();
  };
  const timers = [setInterval(pollActive, SLOW_MS), setInterval(pollVisible, FAST_MS)];
  document.addEventListener('visibilitychange', pollActive);
  return () => {
    for (const timer of timers) clearInterval(timer);
    document.removeEventListener('visibilitychange', pollActive);
  };
}
