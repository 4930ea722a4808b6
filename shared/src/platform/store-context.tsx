import { createContext, createElement, useContext, type ReactNode } from 'react';
import { useStore, type StoreApi } from 'zustand';

/** Without a selector: everything, redrawing on every change. With one: only when its result changes. */
export interface StoreHook<State> {
  (): State;
  <Selected>(selector: (state: State) => Selected): Selected;
}

/**
 * The context through which components reach a store that lives outside React. The provider only hands the
 * store on; whoever creates it decides how long it lives.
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
    /** The store's state, whole or through a selector. */
    useContext: useSelected,
    /** The store itself, for reading inside callbacks without redrawing. */
    useStoreApi,
    /** The store, or nothing outside the provider. */
    useOptionalStoreApi: () => useContext(Context),
  };
}
