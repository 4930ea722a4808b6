import { useSyncExternalStore } from 'react';
import type { StoreApi } from 'zustand';

const nothingToHear = () => () => {};

/** A store's value, or the fallback where messages are drawn outside it, as for a share image. */
export const useOptionalStore = <State, Selected>(
  store: StoreApi<State> | null,
  select: (state: State) => Selected,
  fallback: Selected,
): Selected =>
  useSyncExternalStore(store?.subscribe ?? nothingToHear, () =>
    store ? select(store.getState()) : fallback,
  );
