import { useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { createStoreContext } from './store-context';

/** Defines a store without dependencies that lives as long as its provider. */
export function defineSimpleStore<State>(
  providerName: string,
  hookName: string,
  create: () => StoreApi<State>,
) {
  const context = createStoreContext<State>(`${hookName} must be used within ${providerName}`);
  const Provider = ({ children }: { children?: ReactNode }) => {
    const [store] = useState(create);
    return <context.Provider store={store}>{children}</context.Provider>;
  };
  Provider.displayName = providerName.replace(/^an? /, '');
  return { ...context, Provider };
}
