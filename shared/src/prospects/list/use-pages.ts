import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useCustomerStore } from '../store/store';
import type { ListLayout } from './layout';
import type { KeptRow } from './rows/use-kept-row';

export const clampProspectListPage = (page: number, totalPages: number): number =>
  Math.min(totalPages, Math.max(1, page));

interface ListSession {
  currentPage: number;
  /** Another list than this one begins at its top. */
  filterKey: string;
  /** How far it was scrolled, in px, and the row that was looked at. */
  offset: number;
  row: KeptRow | undefined;
}
/** Where the user was last, by the customer store: it ends with the user. */
const prospectListSessionStore = new WeakMap<object, ListSession>();

interface PagesInputs {
  layout: ListLayout;
  /** Of the companies that come in pages. */
  count: number;
  /** Another one begins at the top of the first page. */
  filterKey: string;
  /** There is something to scroll to. */
  isReady: boolean;
}

/** Which page is on show and how far it is scrolled; both are there again when the user comes back. */
export function usePages({ layout, count, filterKey, isReady }: PagesInputs) {
  const { isPaged, pageSize, remembersPlace } = layout;
  const store = useCustomerStore();
  const [last] = useState(() => {
    const known = remembersPlace ? prospectListSessionStore.get(store) : undefined;
    return known?.filterKey === filterKey ? known : undefined;
  });
  // Somebody who left while it scrolled did not come to rest at any row.
  const firstInSight = last?.offset ? Number(last.row?.index ?? Infinity) : 0;
  const scroller = useRef<HTMLDivElement>(null);
  const totalPages = isPaged ? Math.max(1, Math.ceil(count / pageSize)) : 1;
  const [place, setPlace] = useState(() => ({ page: last?.currentPage ?? 1, filterKey }));
  if (place.filterKey !== filterKey) setPlace({ page: 1, filterKey });
  else if (place.page > totalPages) setPlace({ page: totalPages, filterKey });
  const { page } = place;
  const keptRow = useRef(last?.row);
  const offset = useRef(last?.offset ?? 0);

  useEffect(() => {
    if (!remembersPlace) return undefined;
    const remember = () =>
      void prospectListSessionStore.set(store, {
        currentPage: place.page,
        filterKey: place.filterKey,
        offset: offset.current,
        row: keptRow.current,
      });
    remember();
    return remember;
  }, [store, remembersPlace, place]);

  const shown = useRef(place);
  useLayoutEffect(() => {
    if (shown.current.page === place.page && shown.current.filterKey === place.filterKey) return;
    shown.current = place;
    keptRow.current = undefined;
    offset.current = 0;
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [place]);

  const isRestored = useRef(false);
  useLayoutEffect(() => {
    if (isRestored.current || !isReady) return;
    isRestored.current = true;
    if (scroller.current && offset.current > 0) scroller.current.scrollTop = offset.current;
  }, [isReady]);

  return {
    /** For the element that scrolls. */
    scroller,
    /** For `useKeptRow`. */
    keptRow,
    /** Of the entries, when the list appears. */
    firstInSight,
    /** A new record with each page and each other list. */
    place,
    page,
    totalPages,
    first: isPaged ? (page - 1) * pageSize : 0,
    last: isPaged ? page * pageSize : count,
    showPage: (wanted: number) =>
      setPlace((current) => ({ ...current, page: clampProspectListPage(wanted, totalPages) })),
    onScroll: () => {
      if (isRestored.current) offset.current = scroller.current?.scrollTop ?? 0;
    },
  };
}
