import { useEffect, useState, type ReactNode } from 'react';
import { createStoreContext } from '@/platform/store-context';
import { createBatchRun, type BatchRun } from './batch-run';

const context = createStoreContext<BatchRun>('useBatchRun must be used within BatchRunProvider');
export const useBatchRun = context.useContext;
export const useBatchRunStore = context.useStoreApi;

/** Stands around the workbench and outlives its tabs; a batch ends with it. */
export function BatchRunProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(createBatchRun);
  useEffect(() => () => store.getState().abort(), [store]);
  return <context.Provider store={store}>{children}</context.Provider>;
}
