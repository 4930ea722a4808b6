import { useEffect, useState, type ReactNode } from 'react';
import { createStoreContext } from '@/platform/store-context';
import { createAuthStore, type AuthContextValue, type AuthStore } from './auth-store';

const AuthContext = createStoreContext<AuthContextValue>(
  'useAuthContext must be used within an AuthProvider',
);

/**
 * Returns the whole state, or the part that `selector` picks; the component re-renders only when that part
 * changes.
 */
export const useAuthContext = AuthContext.useContext;
/** Returns the store itself, for reads inside callbacks. */
export const useAuthStore = AuthContext.useStoreApi;
export const useOptionalAuthStore = AuthContext.useOptionalStoreApi;
/** Whether nobody is signed in; false while the stored session is being read. */
export const useIsGuest = (): boolean =>
  useAuthContext(({ isAuthenticated, loading }) => !isAuthenticated && !loading);

/**
 * With a `store` that has read the session before the first render, signed-in users never see the guest view.
 */
export function AuthProvider({ store: initialStore, children }: { store?: AuthStore; children?: ReactNode }) {
  const [store] = useState(() => initialStore ?? createAuthStore());
  useEffect(() => store.start(), [store]);
  return <AuthContext.Provider store={store}>{children}</AuthContext.Provider>;
}
