import { useEffect, useState } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { textMerger } from '@/core/storage/merge-drafts';
import { useCustomerStore } from '@/prospects/store/store';
import { removeQueryParam, replaceAddress } from '@/routing/change-address';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { readPageQuery } from '@/routing/web-path';
import { createChecks } from '../state/checks';
import { persistInput } from '../state/persist-input';
import type { Checks, PageDependencies } from '../state/types';

/** Moves the company named in the address to the typed text. If it stayed there, each reload would add it again. */
function takeCompanyFromAddress(store: StoreApi<Checks>): void {
  if (!navigation.isCurrentRoute(NAVIGATION_ROUTES.BGCHECK)) return;
  const company = ['company', 'domain'].map((key) => readPageQuery(key)?.trim()).find(Boolean);
  if (!company) return;
  const { text, setText } = store.getState();
  setText(textMerger.replace(text, undefined, company) ?? company);
  replaceAddress(removeQueryParam(removeQueryParam(window.location.href, 'company'), 'domain'));
}

/** The page's store, which loads its data and persists the user's input for as long as the page is open. */
export function usePageChecks(
  panel: Pick<PageDependencies, 'offerConversation' | 'closeReport'>,
): StoreApi<Checks> {
  const auth = useAuthStore();
  const prospects = useCustomerStore();
  const [checks] = useState(() =>
    createChecks({
      userId: () => auth.getState().authData?.userId ?? null,
      isSignedIn: () => auth.getState().isAuthenticated,
      prospects,
      ...panel,
    }),
  );
  const isGuest = useAuthContext(({ authData, loading }) => !authData && !loading);
  // Restarts when a guest signs in, since nothing could be loaded before.
  useEffect(() => checks.start(), [checks, isGuest]);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  useEffect(() => persistInput(checks.store, userId), [checks, userId]);
  useEffect(() => {
    const takeCompany = () => takeCompanyFromAddress(checks.store);
    takeCompany();
    return subscribeRoute(takeCompany);
  }, [checks]);
  return checks.store;
}
