import type { StoreApi } from 'zustand';
import { keepEntries, type Keeper, type KeptEntries } from '../storage/kept-entries';
import type { AuthContextValue } from './auth-store';

/** Keeps entries of the user who is signed in, until that user leaves; nothing for guests. */
export function keepForUser<Entry>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  entries: Omit<KeptEntries<Entry>, 'prefix'>,
): Keeper<Entry> | undefined {
  const userId = auth.getState().authData?.userId;
  if (!userId) return undefined;
  const keeper = keepEntries({ ...entries, prefix: `${kind}_${userId}_` });
  const unsubscribe = auth.subscribe(({ authData }) => {
    if (authData?.userId !== userId) stop();
  });
  const stop = () => {
    unsubscribe();
    keeper.stop();
  };
  return { ...keeper, stop };
}
