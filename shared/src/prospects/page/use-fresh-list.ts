import { useEffect } from 'react';
import { emitCrossPlatformEvent } from '@/platform/events';
import { subscribeProspectGroupCountsChanged } from '../rules/group-counts';
import { useCustomerStore } from '../store/store';

/** What is known is shown at once; by then the page has been drawn and the user looks around. */
const REFRESH_AFTER_MS = 3000;

/** Keeps the main list up to date while its page is on show. What is shown stays meanwhile. */
export function useFreshList(): void {
  const store = useCustomerStore();
  useEffect(() => {
    store.getState().setSelectedChatCard(null);
    const timer = setTimeout(() => {
      const { companiesBootstrapping, companiesLoadingMore, refreshCompanies } = store.getState();
      if (!companiesBootstrapping && !companiesLoadingMore) void refreshCompanies();
    }, REFRESH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [store]);
  // After the load that is under way, not in its place.
  useEffect(
    () => subscribeProspectGroupCountsChanged(() => emitCrossPlatformEvent('customer:refreshCompanies')),
    [],
  );
}
