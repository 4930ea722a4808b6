import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useCustomerStore } from '../store/store';
import type { ListLayout } from './layout';

export const clampProspectListPage = (page: number, totalPages: number): number =>
  Math.min(totalPages, Math.max(1, page));

interface Position {
  page: number;
  /** Identifies search, filter and order. */
  listKey: string;
}
/** The row that `useAnchorRow` keeps in place. */
export interface AnchorRow {
  index: number;
  /** Distance from the top edge in px. */
  top: number;
}
/** Where the user is within a page. Scrolling changes it without rendering. */
export interface Place {
  /** Scroll position in px. */
  offset: number;
  anchorRow?: AnchorRow;
}
const TOP: Place = { offset: 0 };

/** Where the user has left the list, keyed by customer store, so that it ends with the user. */
const prospectListSessionStore = new WeakMap<object, { position: Position; place: Place }>();

interface PagesInputs {
  layout: ListLayout;
  /** Number of companies in pages. */
  count: number;
  /** Identifies search, filter and order; a new value resets the list to page one. */
  listKey: string;
  /** The list can be scrolled. */
  isReady: boolean;
}

/** The current page and scroll position; both are restored when the user returns. */
export function usePages({ layout, count, listKey, isReady }: PagesInputs) {
  const { isPaged, pageSize, restoresPosition } = layout;
  const store = useCustomerStore();
  const [lastVisit] = useState(() => {
    const visit = restoresPosition ? prospectListSessionStore.get(store) : undefined;
    return visit?.position.listKey === listKey ? visit : undefined;
  });
  // The list may have been left while scrolling, before an anchor row was set. `Infinity` renders all rows at once.
  const firstVisible = lastVisit?.place.offset ? (lastVisit.place.anchorRow?.index ?? Infinity) : 0;
  const [position, setPosition] = useState(lastVisit?.position ?? { page: 1, listKey });
  const totalPages = isPaged ? Math.max(1, Math.ceil(count / pageSize)) : 1;
  if (position.listKey !== listKey) setPosition({ page: 1, listKey });
  else if (position.page > totalPages) setPosition({ page: totalPages, listKey });
  const { page } = position;

  const place = useRef(lastVisit?.place ?? TOP);
  useEffect(() => {
    if (!restoresPosition) return undefined;
    return () => void prospectListSessionStore.set(store, { position, place: place.current });
  }, [store, restoresPosition, position]);

  const scroller = useRef<HTMLDivElement>(null);
  /** The position whose place the list shows. */
  const scrolledTo = useRef<Position>(undefined);
  useLayoutEffect(() => {
    if (scrolledTo.current === position) return;
    const isLastVisit = position === lastVisit?.position;
    // Without its rows, the list cannot be scrolled to where the user has left it.
    if (isLastVisit && !isReady) return;
    if (!isLastVisit) place.current = TOP;
    scrolledTo.current = position;
    if (scroller.current) scroller.current.scrollTop = place.current.offset;
  }, [isReady, position, lastVisit]);

  return {
    /** Ref for the scrolling element. */
    scroller,
    /** For `useAnchorRow`. */
    place,
    /** Index of the first visible entry when the list appears. */
    firstVisible,
    /** A new object for each page and list. */
    position,
    page,
    totalPages,
    first: isPaged ? (page - 1) * pageSize : 0,
    last: isPaged ? page * pageSize : count,
    showPage(next: number) {
      const nextPage = clampProspectListPage(next, totalPages);
      if (nextPage !== page) setPosition({ page: nextPage, listKey });
    },
    onScroll() {
      // Not before the last place is restored.
      if (scrolledTo.current) place.current = { ...place.current, offset: scroller.current?.scrollTop ?? 0 };
    },
  };
}
