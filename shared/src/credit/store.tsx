import { useCallback, useState, type ReactNode } from 'react';
import { useAccountLoad, useAuthStore } from '@/core/auth';
import { BACKGROUND_CHECK_QUOTA_REFRESH_EVENT, useCrossPlatformEvent } from '@/platform/events';
import { createCreditStore } from './create-credit-store';
import { creditContext } from './credit-context';

export type { CreditState } from './create-credit-store';
export { useCreditContext, useCreditStore } from './credit-context';
export type * from './types';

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
  return <creditContext.Provider store={store}>{children}</creditContext.Provider>;
}
