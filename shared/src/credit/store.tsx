import { useCallback, useState, type ReactNode } from 'react';
import { useAccountLoad, useAuthStore } from '@/core/auth';
import { useCrossPlatformEvent } from '@/platform/events';
import { createStoreContext } from '@/platform/store-context';
import { BACKGROUND_CHECK_QUOTA_REFRESH_EVENT } from './events';
import { createCreditStore, type CreditState } from './create-credit-store';

export type { CreditState } from './create-credit-store';
export type * from './types';

const context = createStoreContext<CreditState>('useCreditContext must be used within a CreditProvider');
export const useCreditContext = context.useContext;
/** The store itself, for reading inside callbacks. */
export const useCreditStore = context.useStoreApi;
/** The store itself, or nothing outside its provider. */
export const useOptionalCreditStore = context.useOptionalStoreApi;

/** Keeps the account's figures, and reads them again whenever points were spent. */
export function CreditProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [store] = useState(() => createCreditStore(auth));
  useAccountLoad(
    useCallback(async () => {
      const { refreshCredit, refreshNotifyMessages, refreshBackgroundCheckQuota } = store.getState();
      const done = await Promise.all([
        refreshCredit(),
        refreshNotifyMessages(),
        refreshBackgroundCheckQuota(),
      ]);
      return done.every(Boolean);
    }, [store]),
  );
  useCrossPlatformEvent('credit_done', () => {
    void store.getState().refreshCredit();
    void store.getState().refreshBackgroundCheckQuota();
  });
  useCrossPlatformEvent(
    BACKGROUND_CHECK_QUOTA_REFRESH_EVENT,
    () => void store.getState().refreshBackgroundCheckQuota(),
  );
  return <context.Provider store={store}>{children}</context.Provider>;
}
