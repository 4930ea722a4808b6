import { useEffect, useState } from 'react';
import { emitCrossPlatformEvent } from '@/platform/events';
import { AWAY_MS, onReturn } from '@/platform/on-return';
import {
  subscribeProspectGroupCountsChanged,
  triggerProspectGroupCountsChanged,
} from '../rules/group-counts';
import { useCustomerStore } from '../store/store';

/** What is known is shown at once; by then the page has been drawn and the user looks around. */
const REFRESH_AFTER_MS = 3000;

const isOnRow = () => document.querySelector('[data-company]:hover') !== null;
const hasPointer = () => window.matchMedia?.('(hover: hover)').matches;

/** Keeps the main list up to date while its page is on show. What is shown stays meanwhile. Gives whom alone to show, if not all. */
export function useFreshList(): ReadonlySet<number> | null {
  const store = useCustomerStore();
  /** Who was there when somebody came back with the pointer on a row: others wait until it has left. */
  const [known, setKnown] = useState<ReadonlySet<number> | null>(null);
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
    const timer = setTimeout(refresh, REFRESH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [store]);
  // After the load that is under way, not in its place.
  useEffect(
    () => subscribeProspectGroupCountsChanged(() => emitCrossPlatformEvent('customer:refreshCompanies')),
    [],
  );
  // Searches find companies overnight, assistants write to them, and another device may have put them into groups.
  useEffect(
    () =>
      onReturn(() => {
        const { companies, companiesComplete, refreshTags } = store.getState();
        if (companiesComplete && hasPointer() && isOnRow()) setKnown(new Set(companies.map(({ id }) => id)));
        triggerProspectGroupCountsChanged();
        void refreshTags();
      }, AWAY_MS),
    [store],
  );
  useEffect(() => {
    if (!known) return;
    const look = () => {
      if (!isOnRow()) setKnown(null);
    };
    window.addEventListener('pointermove', look);
    return () => window.removeEventListener('pointermove', look);
  }, [known]);
  return known;
}
