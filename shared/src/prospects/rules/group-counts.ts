import { appEventEmitter } from '@/platform/events';
import { PROSPECT_GROUP_COUNTS_CHANGED } from '../events';

/** Emitted when companies joined or left groups or pools, or when groups changed. */
export const triggerProspectGroupCountsChanged = (): void =>
  appEventEmitter.emit(PROSPECT_GROUP_COUNTS_CHANGED);

/**
 * Reads groups or pools again after a change, and retries once: outdated members and counts must not stay visible.
 * Returns the unsubscriber.
 */
export function refreshOnGroupChange(read: () => Promise<unknown>): () => void {
  const readWithRetry = async () => {
    if ((await read()) === undefined) await read();
  };
  return subscribeProspectGroupCountsChanged(() => void readWithRetry());
}

/** Returns the unsubscriber. */
export function subscribeProspectGroupCountsChanged(listener: () => void): () => void {
  // A separate function, so that unsubscribing does not remove other subscriptions of the same listener.
  const handler = () => listener();
  appEventEmitter.on(PROSPECT_GROUP_COUNTS_CHANGED, handler);
  return () => appEventEmitter.off(PROSPECT_GROUP_COUNTS_CHANGED, handler);
}
