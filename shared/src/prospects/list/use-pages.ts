import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useCustomerContext, useCustomerStore } from '../store/store';
import type { ListLayout } from './layout';

export const clampProspectListPage = (page: number, totalPages: number): number =>
  Math.min(totalPages, Math.max(1, page));

/** The page that was last on show, by the customer store: it ends with the user, as the place in the list does. */
const lastPages = new WeakMap<object, number>();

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
  const offsetRef = useCustomerContext((state) => state.prospectListScrollOffsetRef);
  const scroller = useRef<HTMLDivElement>(null);
  const totalPages = isPaged ? Math.max(1, Math.ceil(count / pageSize)) : 1;
  const [place, setPlace] = useState(() => ({
    page: remembersPlace ? (lastPages.get(store) ?? 1) : 1,
    filterKey,
  }));
  if (place.filterKey !== filterKey) setPlace({ page: 1, filterKey });
  else if (place.page > totalPages) setPlace({ page: totalPages, filterKey });
  const { page } = place;

  useEffect(() => {
    if (remembersPlace) lastPages.set(store, page);
  }, [remembersPlace, store, page]);

  const shown = useRef(place);
  useLayoutEffect(() => {
    if (shown.current.page === place.page && shown.current.filterKey === place.filterKey) return;
    shown.current = place;
    if (remembersPlace) offsetRef.current = 0;
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [place, remembersPlace, offsetRef]);

  const isRestored = useRef(!remembersPlace);
  useLayoutEffect(() => {
    if (isRestored.current || !isReady) return;
    isRestored.current = true;
    if (scroller.current && offsetRef.current > 0) scroller.current.scrollTop = offsetRef.current;
  }, [isReady, offsetRef]);

  return {
    /** For the element that scrolls. */
    scroller,
    page,
    totalPages,
    first: isPaged ? (page - 1) * pageSize : 0,
    last: isPaged ? page * pageSize : count,
    showPage: (wanted: number) =>
      setPlace((current) => ({ ...current, page: clampProspectListPage(wanted, totalPages) })),
    onScroll: () => {
      if (remembersPlace && isRestored.current) offsetRef.current = scroller.current?.scrollTop ?? 0;
    },
  };
}
