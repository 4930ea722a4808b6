import { useSyncExternalStore } from 'react';
import type { StoreApi } from 'zustand';

const subscribeToNothing = () => () => {};

/** A value of a store, or the fallback without a store, for example in messages rendered for a share image. */
export const useOptionalStore = <State, Selected>(
  store: StoreApi<State> | null,
  select: (state: State) => Selected,
  fallback: Selected,
): Selected =>
  useSyncExternalStore(store?.subscribe ?? subscribeToNothing, () =>
    store ? select(store.getState()) : fallback,
  );
