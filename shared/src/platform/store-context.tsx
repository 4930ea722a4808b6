import { createContext, createElement, useContext, type ReactNode } from 'react';
import { useStore, type StoreApi } from 'zustand';

/** Without a selector, returns the whole state and renders on every change; with one, only when its result changes. */
export interface StoreHook<State> {
  (): State;
  <Selected>(selector: (state: State) => Selected): Selected;
}

/**
 * Creates a context for a store that lives outside of React. The provider receives the store; its creator determines
 * its lifetime.
 */
export function createStoreContext<State>(missingMessage: string) {
  const Context = createContext<StoreApi<State> | null>(null);

  const useStoreApi = (): StoreApi<State> => {
    const store = useContext(Context);
    if (!store) throw new Error(missingMessage);
    return store;
  };
  const useSelected = ((selector?: (state: State) => unknown) =>
    useStore(useStoreApi(), selector ?? ((state) => state))) as StoreHook<State>;

  return {
    Provider: ({ store, children }: { store: StoreApi<State>; children?: ReactNode }) =>
      createElement(Context.Provider, { value: store }, children),
    /** The state of the store, whole or through a selector. */
    useContext: useSelected,
    /** The store itself, for reading in callbacks without rendering on changes. */
    useStoreApi,
    /** The store, or null outside of the provider. */
    useOptionalStoreApi: () => useContext(Context),
  };
}
