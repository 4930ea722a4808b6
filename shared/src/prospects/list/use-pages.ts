import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useCustomerStore } from '../store/store';
import type { ListLayout } from './layout';
import type { AnchorRow } from './rows/use-anchor-row';

export const clampProspectListPage = (page: number, totalPages: number): number =>
  Math.min(totalPages, Math.max(1, page));

interface ListSession {
  currentPage: number;
  /** Identifies the list; others start at the top. */
  listKey: string;
  /** Scroll position in px, and the anchor row. */
  offset: number;
  row: AnchorRow | undefined;
}
/** The last position, keyed by customer store, so that it ends with the user. */
const prospectListSessionStore = new WeakMap<object, ListSession>();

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
  const [savedSession] = useState(() => {
    const session = restoresPosition ? prospectListSessionStore.get(store) : undefined;
    return session?.listKey === listKey ? session : undefined;
  });
  // The list may have been left while scrolling, before an anchor row was set.
  const firstVisible = savedSession?.offset ? Number(savedSession.row?.index ?? Infinity) : 0;
  const scroller = useRef<HTMLDivElement>(null);
  const totalPages = isPaged ? Math.max(1, Math.ceil(count / pageSize)) : 1;
  const [position, setPosition] = useState(() => ({ page: savedSession?.currentPage ?? 1, listKey }));
  if (position.listKey !== listKey) setPosition({ page: 1, listKey });
  else if (position.page > totalPages) setPosition({ page: totalPages, listKey });
  const { page } = position;
  const anchorRow = useRef(savedSession?.row);
  const offset = useRef(savedSession?.offset ?? 0);

  useEffect(() => {
    if (!restoresPosition) return undefined;
    const saveSession = () =>
      void prospectListSessionStore.set(store, {
        currentPage: position.page,
        listKey: position.listKey,
        offset: offset.current,
        row: anchorRow.current,
      });
    saveSession();
    return saveSession;
  }, [store, restoresPosition, position]);

  const shownPosition = useRef(position);
  useLayoutEffect(() => {
    if (shownPosition.current.page === position.page && shownPosition.current.listKey === position.listKey)
      return;
    shownPosition.current = position;
    anchorRow.current = undefined;
    offset.current = 0;
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [position]);

  const isRestored = useRef(false);
  useLayoutEffect(() => {
    if (isRestored.current || !isReady) return;
    isRestored.current = true;
    if (scroller.current && offset.current > 0) scroller.current.scrollTop = offset.current;
  }, [isReady]);

  return {
    /** Ref for the scrolling element. */
    scroller,
    /** For `useAnchorRow`. */
    anchorRow,
    /** Index of the first visible entry when the list appears. */
    firstVisible,
    /** A new object for each page and list. */
    position,
    page,
    totalPages,
    first: isPaged ? (page - 1) * pageSize : 0,
    last: isPaged ? page * pageSize : count,
    showPage: (next: number) =>
      setPosition((current) => ({ ...current, page: clampProspectListPage(next, totalPages) })),
    onScroll: () => {
      if (isRestored.current) offset.current = scroller.current?.scrollTop ?? 0;
    },
  };
}
