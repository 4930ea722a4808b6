import { useEffect, useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { createStoreContext } from '@/platform/store-context';
import { keepStepDrafts } from './kept-step-drafts';
import { createStepDrafts, isAwaitingPicture, type StepDrafts } from './step-drafts';

const context = createStoreContext<StepDrafts>('useStepDrafts must be used within StepDraftsProvider');

/** By user, those of the workbench that was opened last. */
const latest = new Map<string, StoreApi<StepDrafts>>();

/** Whoever left outreach while a picture was on its way into a mail finds it there on coming back. */
const leftAwaiting = (userId: string | undefined): StoreApi<StepDrafts> | undefined => {
  const left = userId ? latest.get(userId) : undefined;
  return left && isAwaitingPicture(left.getState()) ? left : undefined;
};

/** Stands around the workbench and outlives its tabs and pages. What this user types is there again the next time. */
export function StepDraftsProvider({
  userId,
  children,
}: {
  userId?: string | undefined;
  children: ReactNode;
}) {
  const [store] = useState(() => leftAwaiting(userId) ?? createStepDrafts());
  useEffect(() => {
    if (userId) latest.set(userId, store);
  }, [store, userId]);
  useEffect(() => (userId ? keepStepDrafts(store, userId) : undefined), [store, userId]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** Those of the workbench; a card that stands alone keeps its own. */
export function useStepDrafts(): StoreApi<StepDrafts> {
  const [own] = useState(createStepDrafts);
  return context.useOptionalStoreApi() ?? own;
}

/** For work that goes on while the user looks elsewhere: what they have begun by now, also in a workbench opened since. */
export function useLatestStepDrafts(): () => StepDrafts {
  const own = useStepDrafts();
  const userId = useAuthContext((state) => state.authData?.userId);
  return () => ((userId && latest.get(userId)) || own).getState();
}
