import type { StoreApi } from 'zustand';
import { persistDrafts, type PersistedDrafts, type DraftSource } from '../storage/persist-drafts';
import type { AuthContextValue } from './auth-store';

/** Keeps entries of the user who is signed in, until that user leaves; nothing for guests. */
export function persistUserDrafts<Entry>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  entries: Omit<DraftSource<Entry>, 'prefix'>,
): PersistedDrafts<Entry> | undefined {
  const userId = auth.getState().authData?.userId;
  if (!userId) return undefined;
  const keeper = persistDrafts({ ...entries, prefix: `${kind}_${userId}_` });
  const unsubscribe = auth.subscribe(({ authData }) => {
    if (authData?.userId !== userId) stop();
  });
  const stop = () => {
    unsubscribe();
    keeper.stop();
  };
  return { ...keeper, stop };
}
