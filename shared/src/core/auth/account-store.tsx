import { useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { createStoreContext } from '@/platform/store-context';
import type { AuthContextValue } from './auth-store';
import { useAuthStore } from './AuthProvider';
import { useAccountLoad, type AccountFollow, type AccountLoad } from './use-account-load';

/** One user's store, with what keeps it true while its provider stands. */
export interface AccountStore<State> {
  store: StoreApi<State>;
  load?: AccountLoad;
  follow?: AccountFollow;
}

interface ProviderProps<State> {
  /** In place of the account's own: for the gallery and tests. */
  store?: StoreApi<State>;
  children?: ReactNode;
}

/**
 * A store that holds something of the signed-in user. It is made anew for each user, so it clears nothing itself. All
 * providers stand in the first screen: state belongs here, work into a file that the first call fetches
 * (`onFirstUse`).
 *
 * @param provider its name in the message for a component outside it: "an OrgProvider"
 * @param create must change nothing outside the store; `below` is what `useBelow` gives, a store further out
 */
export function defineAccountStore<State, Below = undefined>(
  provider: string,
  hook: string,
  create: (auth: StoreApi<AuthContextValue>, below: Below) => AccountStore<State>,
  useBelow: () => Below = () => undefined as Below,
) {
  const context = createStoreContext<State>(`${hook} must be used within ${provider}`);

  function Own({ children }: { children?: ReactNode }) {
    const [auth, below] = [useAuthStore(), useBelow()];
    const [{ store, load, follow }] = useState(() => create(auth, below));
    useAccountLoad(load, follow);
    return <context.Provider store={store}>{children}</context.Provider>;
  }
  const Provider = ({ store, children }: ProviderProps<State>) =>
    store ? <context.Provider store={store}>{children}</context.Provider> : <Own>{children}</Own>;
  Own.displayName = provider.replace(/^an? /, '');
  return { ...context, Provider };
}
