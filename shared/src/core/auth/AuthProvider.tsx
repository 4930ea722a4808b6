import { useEffect, useState, type ReactNode } from 'react';
import { createStoreContext } from '@/platform/store-context';
import { createAuthStore, type AuthContextValue } from './auth-store';

const AuthContext = createStoreContext<AuthContextValue>(
  'useAuthContext must be used within an AuthProvider',
);

/** Everything, or with a selector only a part: the component then redraws only when that part changes. */
export const useAuthContext = AuthContext.useContext;
/** The store itself, for reading inside callbacks. */
export const useAuthStore = AuthContext.useStoreApi;
export const useOptionalAuthStore = AuthContext.useOptionalStoreApi;

export function AuthProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(createAuthStore);
  useEffect(() => store.start(), [store]);
  return <AuthContext.Provider store={store}>{children}</AuthContext.Provider>;
}
