import { appEventEmitter } from '@/platform/events';
import { PROSPECT_GROUP_COUNTS_CHANGED } from '../events';

/** Companies have joined or left groups or pools, or the groups themselves have changed. */
export const triggerProspectGroupCountsChanged = (): void =>
  appEventEmitter.emit(PROSPECT_GROUP_COUNTS_CHANGED);

/** Reads groups or pools anew then, twice if need be: a company that has left one must not stand in it, nor be counted. */
export function readAfterGroupChange(read: () => Promise<unknown>): () => void {
  const readOn = async () => {
    if ((await read()) === undefined) await read();
  };
  return subscribeProspectGroupCountsChanged(() => void readOn());
}

/** Gives the way to stop. */
export function subscribeProspectGroupCountsChanged(listener: () => void): () => void {
  // One of its own, so that stopping takes away no other subscription of the same listener.
  const own = () => listener();
  appEventEmitter.on(PROSPECT_GROUP_COUNTS_CHANGED, own);
  return () => appEventEmitter.off(PROSPECT_GROUP_COUNTS_CHANGED, own);
}
