import { useEffect, useLayoutEffect, useRef } from 'react';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardData } from '../board/board-data';
import type { ListFreeze } from '../board/list-freeze';
import { memberSelectionKey } from '../model/member-key';
import { isPoolCardDetailDisabled } from '../model/pool-status';

/** Attribute of the element that scrolls the board. */
export const scrollerMark = { 'data-workbench-scroller': '' };
const scrollerOf = (element: Element) => element.closest('[data-workbench-scroller]');

/** The anchor that contains an element: a company's card, or the pager below a list. */
export const findAnchor = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('[data-anchor-key]') : null;
export const keyOfAnchor = (anchor: HTMLElement | null): string | undefined => anchor?.dataset['anchorKey'];
const anchorWithKey = (list: Element | null, key: string | undefined): HTMLElement | null =>
  list?.querySelector<HTMLElement>(`[data-anchor-key="${key}"]`) ?? null;

const topOf = (element: Element): number => element.getBoundingClientRect().top;

/** Scrolls back to the top of a list if the sticky bars cover it. */
export function scrollToTop(list: Element, stickyTop: number): void {
  const scroller = scrollerOf(list);
  const hidden = scroller ? topOf(scroller) + stickyTop - topOf(list) : 0;
  if (scroller && hidden > 0) scroller.scrollTop -= hidden;
}

/** Remembers where an element is. The returned function scrolls it, or the one that has replaced it, back there. */
function rememberPosition(element: Element): (replacement: Element | null) => void {
  const top = topOf(element);
  return (replacement) => {
    const current = element.isConnected ? element : replacement;
    const offset = current ? topOf(current) - top : 0;
    const scroller = current && scrollerOf(current);
    if (offset && scroller) scroller.scrollTop += offset;
  };
}

/** The anchor with the keyboard focus, if it is in view. */
function focusedKey(): string | undefined {
  const { activeElement: focused } = document;
  if (!focused?.matches(':focus-visible')) return undefined;
  const { top, bottom } = focused.getBoundingClientRect();
  return bottom > 0 && top < window.innerHeight ? keyOfAnchor(findAnchor(focused)) : undefined;
}
/** Nothing can be pressed in a company without a plan; keeping it in place would hide the plans that appear above. */
const hasNothingToPress = (data: BoardData | null, key: string): boolean =>
  data?.members.some((one) => memberSelectionKey(one) === key && isPoolCardDetailDisabled(one)) ?? false;

/** Remembers the position of the anchor that the user is using, or of the text that he is editing in it. */
function rememberAnchorInUse(list: Element | null, freeze: ListFreeze, data: BoardData | null) {
  const { hovered, editedKey } = freeze.getInteraction();
  const key = editedKey ?? hovered?.key ?? focusedKey();
  const anchor = anchorWithKey(list, key);
  if (!key || !anchor || hasNothingToPress(data, key)) return null;
  const { activeElement: focused } = document;
  // The card may grow above the text, for example by a customer's reply.
  const element = editedKey && focused && anchor.contains(focused) ? focused : anchor;
  return { key, scrollBack: rememberPosition(element) };
}

/**
 * Keeps the company that the user is using in place when others appear or disappear above it. If he is using none, search results
 * are shown from the top. Returns the ref of the list.
 */
export function useKeptPosition(stickyTop: number) {
  const { store, freeze } = useBoard();
  const list = useRef<HTMLDivElement>(null);
  /** Set from an update of the list until it is rendered. */
  const anchorInUse = useRef<ReturnType<typeof rememberAnchorInUse>>(null);
  const hasNewResults = useRef(false);
  const data = useBoardState((state) => state.data);
  const removedMember = useBoardState((state) => state.removedMember);
  const pages = useBoardState((state) => state.pages);

  // The store reports an update before React renders it, while everything is still in its old place.
  useEffect(
    () =>
      store.subscribe((state, previous) => {
        const isSameList =
          state.data === previous.data &&
          state.removedMember === previous.removedMember &&
          state.pages === previous.pages;
        if (isSameList) return;
        if (previous.previousView && !state.previousView) hasNewResults.current = true;
        anchorInUse.current = rememberAnchorInUse(list.current, freeze, previous.data);
      }),
    [store, freeze],
  );
  useLayoutEffect(() => {
    // A field that disappears with the focus reports no blur, and its company would never be updated again.
    if (!list.current?.contains(document.activeElement)) freeze.setInteraction({ editedKey: null });
    const anchor = anchorInUse.current && anchorWithKey(list.current, anchorInUse.current.key);
    anchorInUse.current?.scrollBack(anchor);
    if (hasNewResults.current && !anchor && list.current) scrollToTop(list.current, stickyTop);
    anchorInUse.current = null;
    hasNewResults.current = false;
    // Only when the list changes, not when the sticky bars do.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [data, removedMember, pages]);
  return list;
}
