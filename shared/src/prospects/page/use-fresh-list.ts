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
import { useCustomerContext, useCustomerStore } from '../store/store';

/** What is known is shown at once; by then the page has been drawn and the user looks around. */
const REFRESH_AFTER_MS = 3000;
/** So many companies take seconds to read: that is not done after each look into a spreadsheet. */
const MANY = 1000;
const AWAY_FROM_MANY_MS = 5 * 60_000;

/**
 * Keeps the main list up to date while its page is on show. What is shown stays meanwhile. A guest is asked to sign in
 * when he comes to the page, and not again by a clock.
 */
export function useFreshList(): void {
  const store = useCustomerStore();
  const auth = useAuthStore();
  const areMany = useCustomerContext(({ companies }) => companies.length > MANY);
  useEffect(() => {
    store.getState().setSelectedChatCard(null);
    const refresh = () => {
      const { companies, companiesComplete, companiesBootstrapping, companiesLoadingMore, refreshCompanies } =
        store.getState();
      if (companiesBootstrapping || companiesLoadingMore) return;
      void refreshCompanies(undefined, { reset: !companiesComplete && !companies.length });
    };
    // Left before its first load had ended, the list would say that there is nobody.
    if (!store.getState().companiesComplete) refresh();
    const timer = setTimeout(() => {
      if (auth.getState().isAuthenticated) refresh();
    }, REFRESH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [store, auth]);
  // Administrators have the companies of all members: whoever hands that over must not take them for their own.
  const isAdmin = useNavigationContext(({ userInfo }) => (userInfo ? isOrgAdminUser(userInfo) : null));
  const wasAdmin = useRef(isAdmin);
  useEffect(() => {
    if (isAdmin !== null && wasAdmin.current !== null && isAdmin !== wasAdmin.current) {
      emitCrossPlatformEvent('customer:refreshCompanies');
      void store.getState().refreshTags();
    }
    wasAdmin.current = isAdmin;
  }, [isAdmin, store]);
  // After the load that is under way, not in its place.
  useEffect(
    () => subscribeProspectGroupCountsChanged(() => emitCrossPlatformEvent('customer:refreshCompanies')),
    [],
  );
  // Searches find companies overnight, assistants write to them, and another device may have put them into groups.
  useOnReturn(
    () => {
      if (!auth.getState().isAuthenticated) return;
      triggerProspectGroupCountsChanged();
      void store.getState().refreshTags();
    },
    areMany ? AWAY_FROM_MANY_MS : MIN_AWAY_MS,
  );
}
