import type { StoreApi } from 'zustand';
import { persistDrafts, type PersistedDrafts, type DraftSource } from '../storage/persist-drafts';
import type { AuthContextValue } from './auth-store';

/** Persists drafts of the signed-in user until the user changes; does nothing for guests. */
export function persistUserDrafts<Entry>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  source: Omit<DraftSource<Entry>, 'prefix'>,
): PersistedDrafts<Entry> | undefined {
  const userId = auth.getState().authData?.userId;
  if (!userId) return undefined;
  const drafts = persistDrafts({ ...source, prefix: `${kind}_${userId}_` });
  const unsubscribe = auth.subscribe(({ authData }) => {
    if (authData?.userId !== userId) stop();
  });
  const stop = () => {
    unsubscribe();
    drafts.stop();
  };
  return { ...drafts, stop };
}
