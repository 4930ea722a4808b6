import { useEffect, useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { createStoreContext } from '@/platform/store-context';
import { keepStepDrafts } from './kept-step-drafts';
import { createStepDrafts, isAwaitingPicture, type StepDrafts } from './step-drafts';

const context = createStoreContext<StepDrafts>('useStepDrafts must be used within StepDraftsProvider');

/** Those of a user who has left outreach while a picture was on its way into a mail: whoever comes back finds it there. */
const leftAwaiting = new Map<string, StoreApi<StepDrafts>>();

/** Stands around the workbench and outlives its tabs and pages. What this user types is there again the next time. */
export function StepDraftsProvider({
  userId,
  children,
}: {
  userId?: string | undefined;
  children: ReactNode;
}) {
  const [store] = useState(() => (userId && leftAwaiting.get(userId)) || createStepDrafts());
  useEffect(
    () => () => {
      if (!userId || !isAwaitingPicture(store.getState())) return;
      leftAwaiting.set(userId, store);
      const stop = store.subscribe((now) => {
        if (isAwaitingPicture(now)) return;
        stop();
        leftAwaiting.delete(userId);
      });
    },
    [store, userId],
  );
  useEffect(() => (userId ? keepStepDrafts(store, userId) : undefined), [store, userId]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** Those of the workbench; a card that stands alone keeps its own. */
export function useStepDrafts(): StoreApi<StepDrafts> {
  const [own] = useState(createStepDrafts);
  return context.useOptionalStoreApi() ?? own;
}
