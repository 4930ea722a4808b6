import { useEffect, useState, type ReactNode } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { createStoreContext } from '@/platform/store-context';
import { persistStepDrafts } from './persist-step-drafts';
import { createStepDrafts, hasPictureUpload, type StepDrafts } from './step-drafts';

const context = createStoreContext<StepDrafts>('useStepDrafts must be used within StepDraftsProvider');

/** Store of the last opened workbench, by user. */
const latestStores = new Map<string, StoreApi<StepDrafts>>();

/** The previous store, if a picture is still being uploaded into one of its mails. */
const storeWithPendingUpload = (userId: string | undefined): StoreApi<StepDrafts> | undefined => {
  const previous = userId ? latestStores.get(userId) : undefined;
  return previous && hasPictureUpload(previous.getState()) ? previous : undefined;
};

/** Wraps the workbench, so that edits survive a change of its tab. They are restored from the device when it opens again. */
export function StepDraftsProvider({
  userId,
  children,
}: {
  userId?: string | undefined;
  children: ReactNode;
}) {
  const [store] = useState(() => storeWithPendingUpload(userId) ?? createStepDrafts());
  useEffect(() => {
    if (userId) latestStores.set(userId, store);
  }, [store, userId]);
  useEffect(() => (userId ? persistStepDrafts(store, userId) : undefined), [store, userId]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** The workbench's drafts. A card in the gallery has its own. */
export function useStepDrafts(): StoreApi<StepDrafts> {
  const [own] = useState(createStepDrafts);
  return context.useOptionalStoreApi() ?? own;
}

/** Reads the current drafts in background work, even if the user has reopened the workbench meanwhile. */
export function useLatestStepDrafts(): () => StepDrafts {
  const nearestStore = useStepDrafts();
  const userId = useAuthContext((state) => state.authData?.userId);
  return () => ((userId && latestStores.get(userId)) || nearestStore).getState();
}
