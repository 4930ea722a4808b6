import { useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { createStoreContext } from '@/platform/store-context';
import type { AuthContextValue } from './auth-store';
import { useAuthStore } from './AuthProvider';
import { useAccountLoad, type AccountFollow, type AccountLoad } from './use-account-load';

/** A store of one user, with the functions that keep it up to date while its provider is mounted. */
export interface AccountStore<State> {
  store: StoreApi<State>;
  load?: AccountLoad;
  follow?: AccountFollow;
}

interface ProviderProps<State> {
  /** Replaces the account's own store, for the gallery and tests. */
  store?: StoreApi<State>;
  children?: ReactNode;
}

/**
 * Defines a store for data of the signed-in user. It is recreated for each user, so it never has to clear
 * itself. All providers are part of the first screen: define the state here, and put requests and rules into
 * a file that the first call imports (`accountActions`).
 *
 * @param provider its name in the error message for components outside of it: "an OrgProvider"
 * @param create must not change anything outside the store; `below` is the result of `useBelow`, a store
 * further out
 */
export function defineAccountStore<State, Below = undefined>(
  provider: string,
  hook: string,
  create: (auth: StoreApi<AuthContextValue>, below: Below) => AccountStore<State>,
  useBelow: () => Below = () => undefined as Below,
) {
  const context = createStoreContext<State>(`${hook} must be used within ${provider}`);

  function AccountProvider({ children }: { children?: ReactNode }) {
    const [auth, below] = [useAuthStore(), useBelow()];
    const [{ store, load, follow }] = useState(() => create(auth, below));
    useAccountLoad(load, follow);
    return <context.Provider store={store}>{children}</context.Provider>;
  }
  const Provider = ({ store, children }: ProviderProps<State>) =>
    store ? (
      <context.Provider store={store}>{children}</context.Provider>
    ) : (
      <AccountProvider>{children}</AccountProvider>
    );
  AccountProvider.displayName = provider.replace(/^an? /, '');
  return { ...context, Provider };
}
