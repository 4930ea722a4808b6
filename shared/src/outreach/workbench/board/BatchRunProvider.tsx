import { useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthStore, type AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { getMorePointsText } from '@/credit/member-type';
import { useCreditStore, type CreditState } from '@/credit/store';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import { createStoreContext } from '@/platform/store-context';
import { onceFor } from '@/platform/once-for';
import { useOutreachStore } from '../../store';
import type { BatchPart } from './batch-parts';
import { createBatchRun, type BatchRun } from './batch-run';

const context = createStoreContext<BatchRun>('useBatchRun must be used within BatchRunProvider');
export const useBatchRun = context.useContext;
export const useBatchRunStore = context.useStoreApi;

/**
 * Stores the running batch on the device. After a restart, and in a window opened meanwhile, it is followed, so that its companies
 * are not offered again.
 */
const persistBatch = (store: StoreApi<BatchRun>, auth: StoreApi<AuthContextValue>) =>
  persistUserDrafts<BatchPart>(auth, 'batch', {
    restore: ({ running }) => running && void store.getState().resume(running),
    read: (): Record<string, BatchPart> => {
      const { part } = store.getState();
      return part ? { running: part } : {};
    },
    subscribe: store.subscribe,
  });

/** One for each user session, which has its own outreach store. */
const batchRunOf = onceFor(
  (
    _outreachStore: object,
    auth: StoreApi<AuthContextValue>,
    credit: StoreApi<CreditState>,
    navigation: StoreApi<NavigationContextValue>,
  ) => {
    const store = createBatchRun(() => getMorePointsText(credit.getState(), navigation.getState().userInfo));
    persistBatch(store, auth);
    return store;
  },
);

/** Wraps the workbench. A batch continues while the user visits other pages and ends with the session. */
export function BatchRunProvider({ children }: { children: ReactNode }) {
  const [outreachStore, auth, credit] = [useOutreachStore(), useAuthStore(), useCreditStore()];
  const navigation = navigationContext.useStoreApi();
  const [store] = useState(() => batchRunOf(outreachStore, auth, credit, navigation));
  return <context.Provider store={store}>{children}</context.Provider>;
}
