import { useEffect, useState, type ReactNode } from 'react';
import { createStoreContext } from '@/platform/store-context';
import { createAuthStore, type AuthContextValue, type AuthStore } from './auth-store';

const AuthContext = createStoreContext<AuthContextValue>(
  'useAuthContext must be used within an AuthProvider',
);

/** Everything, or with a selector only a part: the component then redraws only when that part changes. */
export const useAuthContext = AuthContext.useContext;
/** The store itself, for reading inside callbacks. */
export const useAuthStore = AuthContext.useStoreApi;
export const useOptionalAuthStore = AuthContext.useOptionalStoreApi;

/** With a store that was made before the first render, signed-in users are never drawn as guests first. */
export function AuthProvider({ store: given, children }: { store?: AuthStore; children?: ReactNode }) {
  const [store] = useState(() => given ?? createAuthStore());
  useEffect(() => store.start(), [store]);
  return <AuthContext.Provider store={store}>{children}</AuthContext.Provider>;
}
