import { useEffect, useState } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useCustomerStore } from '@/prospects/store/store';
import { readPageQuery } from '@/routing/web-path';
import { createChecks } from '../state/checks';
import { persistInput } from '../state/persist-input';
import type { Checks, PageDependencies } from '../state/types';

/** The company named in the address. */
const companyFromAddress = (): string =>
  ['company', 'domain'].map((key) => readPageQuery(key)?.trim()).find(Boolean) ?? '';

/** The page's store, which loads its data and persists the user's input for as long as the page is open. */
export function usePageChecks(
  panel: Pick<PageDependencies, 'offerConversation' | 'closeReport'>,
): StoreApi<Checks> {
  const auth = useAuthStore();
  const prospects = useCustomerStore();
  const [checks] = useState(() =>
    createChecks(
      {
        userId: () => auth.getState().authData?.userId ?? null,
        isSignedIn: () => auth.getState().isAuthenticated,
        prospects,
        ...panel,
      },
      companyFromAddress(),
    ),
  );
  const isGuest = useAuthContext(({ authData, loading }) => !authData && !loading);
  // Restarts when a guest signs in, since nothing could be loaded before.
  useEffect(() => checks.start(), [checks, isGuest]);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  useEffect(() => persistInput(checks.store, userId), [checks, userId]);
  return checks.store;
}
