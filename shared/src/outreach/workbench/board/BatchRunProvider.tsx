import { useState, type ReactNode } from 'react';
import { useAuthStore } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { wayToPoints } from '@/credit/member-type';
import { useCreditStore } from '@/credit/store';
import { createStoreContext } from '@/platform/store-context';
import { onceFor } from '@/platform/once-for';
import { useOutreachStore } from '../../store';
import { createBatchRun, type BatchPart, type BatchRun } from './batch-run';

const context = createStoreContext<BatchRun>('useBatchRun must be used within BatchRunProvider');
export const useBatchRun = context.useContext;
export const useBatchRunStore = context.useStoreApi;

/** Keeps on the device what the service works on, so that a window opened meanwhile does not offer it again. */
const keepBatch = (made: ReturnType<typeof createBatchRun>, auth: ReturnType<typeof useAuthStore>) =>
  persistUserDrafts<BatchPart>(auth, 'batch', {
    restore: ({ running }) => running && void made.getState().takeUp(running),
    read: (): Record<string, BatchPart> => {
      const { part } = made.getState();
      return part ? { running: part } : {};
    },
    subscribe: made.subscribe,
  });

const runOf = onceFor(
  (_account: object, auth: ReturnType<typeof useAuthStore>, credit: ReturnType<typeof useCreditStore>) => {
    const made = createBatchRun(() => wayToPoints(credit.getState()));
    const userId = auth.getState().authData?.userId;
    keepBatch(made, auth);
    const stop = auth.subscribe(({ authData }) => {
      if (authData?.userId === userId) return;
      made.getState().abort();
      stop();
    });
    return made;
  },
);

/** Stands around the workbench. What was approved there goes on while the user looks elsewhere; a batch ends with the session. */
export function BatchRunProvider({ children }: { children?: ReactNode }) {
  const [account, auth, credit] = [useOutreachStore(), useAuthStore(), useCreditStore()];
  const [store] = useState(() => runOf(account, auth, credit));
  return <context.Provider store={store}>{children}</context.Provider>;
}
