import { useEffect, useRef } from 'react';
import { useAuthStore } from '@/core/auth';
import { useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { MIN_AWAY_MS } from '@/platform/on-return';
import { useOnReturn } from '@/platform/use-on-return';
import {
  subscribeProspectGroupCountsChanged,
  triggerProspectGroupCountsChanged,
} from '../rules/group-counts';
import { isOrgAdminUser } from '../rules/scope';
import { isLongList } from '../store/company-lists';
import { useCustomerContext, useCustomerStore } from '../store/store';

/** Known companies are visible immediately; the refresh starts after the page has been rendered. */
const REFRESH_AFTER_MS = 3000;
const MIN_AWAY_LONG_LIST_MS = 5 * 60_000;

/**
 * Refreshes the main list while its page is open; the old list stays visible. The first refresh makes guests sign in,
 * later ones are skipped for them.
 */
export function useListRefresh(): void {
  const store = useCustomerStore();
  const auth = useAuthStore();
  const isLong = useCustomerContext(({ companies }) => isLongList(companies));
  useEffect(() => {
    store.getState().setSelectedChatCard(null);
    const refresh = () => {
      const { companies, companiesComplete, companiesBootstrapping, companiesLoadingMore, refreshCompanies } =
        store.getState();
      if (companiesBootstrapping || companiesLoadingMore) return;
      void refreshCompanies(undefined, { reset: !companiesComplete && !companies.length });
    };
    // Otherwise the list would appear empty if the page was left during the first load.
    if (!store.getState().companiesComplete) refresh();
    const timer = setTimeout(() => {
      if (auth.getState().isAuthenticated) refresh();
    }, REFRESH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [store, auth]);
  // An administrator's list contains the companies of all members. When the role changes, they must not appear as the
  // user's own.
  const isAdmin = useNavigationContext(({ userInfo }) => (userInfo ? isOrgAdminUser(userInfo) : null));
  const wasAdmin = useRef(isAdmin);
  useEffect(() => {
    if (isAdmin !== null && wasAdmin.current !== null && isAdmin !== wasAdmin.current) {
      emitCrossPlatformEvent('customer:refreshCompanies');
      void store.getState().refreshTags();
    }
    wasAdmin.current = isAdmin;
  }, [isAdmin, store]);
  // The event queues a load after the pending one instead of replacing it.
  useEffect(
    () => subscribeProspectGroupCountsChanged(() => emitCrossPlatformEvent('customer:refreshCompanies')),
    [],
  );
  // Searches, assistants and other devices may have changed the list meanwhile.
  useOnReturn(
    () => {
      if (!auth.getState().isAuthenticated) return;
      triggerProspectGroupCountsChanged();
      void store.getState().refreshTags();
    },
    isLong ? MIN_AWAY_LONG_LIST_MS : MIN_AWAY_MS,
  );
}
