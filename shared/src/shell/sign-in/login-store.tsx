import { useEffect, useState, type ReactNode } from 'react';
import { useAuthStore } from '@/core/auth';
import { LoadingComponent } from '@/design/controls/loading';
import { createStoreContext } from '@/platform/store-context';
import { createLoginStore } from './store/create-login-store';
import type { LoginState } from './store/login-state';

const LoginContext = createStoreContext<LoginState>('useLoginContext must be used within a LoginProvider');
/** The sign-in store: typed values and the steps of each method. */
export const useLoginContext = LoginContext.useContext;
/** The store itself, for reading inside callbacks. */
export const useLoginStore = LoginContext.useStoreApi;

const WechatProgress = () => (
  <LoadingComponent visible={useLoginContext((state) => state.isWechatAuthLoading)} displayText="登录中..." />
);

export function LoginProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [store] = useState(() => createLoginStore(auth));
  useEffect(() => store.start(), [store]);
  return (
    <LoginContext.Provider store={store}>
      {children}
      <WechatProgress />
    </LoginContext.Provider>
  );
}
