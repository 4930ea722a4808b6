import { useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthStore } from '@/core/auth';
import { createStoreContext } from '@/platform/store-context';
import { useOutreachStore } from '../../store';
import { createBatchRun, type BatchRun } from './batch-run';

const context = createStoreContext<BatchRun>('useBatchRun must be used within BatchRunProvider');
export const useBatchRun = context.useContext;
export const useBatchRunStore = context.useStoreApi;

type Account = ReturnType<typeof useOutreachStore>;
const runs = new WeakMap<Account, StoreApi<BatchRun>>();

function runOf(account: Account, auth: ReturnType<typeof useAuthStore>): StoreApi<BatchRun> {
  const known = runs.get(account);
  if (known) return known;
  const made = createBatchRun();
  runs.set(account, made);
  const userId = auth.getState().authData?.userId;
  const stop = auth.subscribe(({ authData }) => {
    if (authData?.userId === userId) return;
    made.getState().abort();
    stop();
  });
  return made;
}

/** Stands around the workbench. What was approved there goes on while the user looks elsewhere; a batch ends with the session. */
export function BatchRunProvider({ children }: { children?: ReactNode }) {
  const [account, auth] = [useOutreachStore(), useAuthStore()];
  const [store] = useState(() => runOf(account, auth));
  return <context.Provider store={store}>{children}</context.Provider>;
}
