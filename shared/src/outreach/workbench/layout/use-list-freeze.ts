import { useEffect, useLayoutEffect, useRef, type FocusEvent, type PointerEvent } from 'react';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardData } from '../board/board-data';
import type { ListFreeze } from '../board/list-freeze';
import { memberSelectionKey } from '../model/member-key';
import { isPoolCardDetailDisabled } from '../model/pool-status';

/** Attribute of the element that scrolls the board. */
export const scrollerMark = { 'data-workbench-scroller': '' };
const scrollerOf = (element: Element) => element.closest('[data-workbench-scroller]');

/** Attributes that keep the pager below a list in place under the pointer, like the card of a company. */
export const pagerAnchor = (agentId: number) => ({ 'data-anchor-key': `pager:${agentId}` });
/** The card or pager that contains an element. */
const findAnchor = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('[data-anchor-key]') : null;
const keyOfAnchor = (anchor: HTMLElement | null): string | undefined => anchor?.dataset['anchorKey'];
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

const TEXT_FIELDS = 'textarea, [contenteditable="true"], input:not([type="checkbox"])';
/** The mail editor may be in a shadow tree, so `target` is not enough. */
const isTextField = ({ nativeEvent, target }: FocusEvent): boolean => {
  const [inner] = nativeEvent.composedPath();
  return (inner instanceof Element ? inner : target).matches(TEXT_FIELDS);
};

/** The company with the keyboard focus, if it is in view. */
function focusedCompany(): string | undefined {
  const { activeElement: focused } = document;
  if (!focused?.matches(':focus-visible')) return undefined;
  const { top, bottom } = focused.getBoundingClientRect();
  return bottom > 0 && top < window.innerHeight ? keyOfAnchor(findAnchor(focused)) : undefined;
}
/** Nothing can be pressed in a company without a plan; keeping it in place would hide the plans that appear above. */
const hasNothingToPress = (data: BoardData | null, key: string): boolean =>
  data?.members.some((one) => memberSelectionKey(one) === key && isPoolCardDetailDisabled(one)) ?? false;

/** Remembers the position of the card that the user is using, or of the text that he is editing in it. */
function findCardInUse(list: Element | null, freeze: ListFreeze, data: BoardData | null) {
  const { hovered, editedKey } = freeze.getInteraction();
  const key = editedKey ?? hovered?.key ?? focusedCompany();
  const card = anchorWithKey(list, key);
  if (!key || !card || hasNothingToPress(data, key)) return null;
  const { activeElement: focused } = document;
  // A reply can also make the card longer above the text.
  const element = editedKey && focused && card.contains(focused) ? focused : card;
  return { key, scrollBack: rememberPosition(element) };
}

/**
 * Reports pointer and focus to the board, and corrects the scroll position when companies above the one that the user is using
 * appear or disappear. Search results are shown from the top if he is not using one of them.
 */
export function useListFreeze(stickyTop: number) {
  const { store, freeze } = useBoard();
  const list = useRef<HTMLDivElement>(null);
  /** Set from an update of the list until React has rendered it. */
  const cardInUse = useRef<ReturnType<typeof findCardInUse>>(null);
  const hasNewResults = useRef(false);
  const data = useBoardState((state) => state.data);
  const removedMember = useBoardState((state) => state.removedMember);
  const pages = useBoardState((state) => state.pages);

  useEffect(
    () =>
      store.subscribe((state, previous) => {
        const isSameList =
          state.data === previous.data &&
          state.removedMember === previous.removedMember &&
          state.pages === previous.pages;
        if (isSameList) return;
        if (previous.previousView && !state.previousView) hasNewResults.current = true;
        // React has not rendered the update yet, so the card is still at its old position.
        cardInUse.current = findCardInUse(list.current, freeze, previous.data);
      }),
    [store, freeze],
  );
  useLayoutEffect(() => {
    // A field that disappears with the focus reports no blur, and its company would never be updated again.
    if (!list.current?.contains(document.activeElement)) freeze.setInteraction({ editedKey: null });
    const card = cardInUse.current && anchorWithKey(list.current, cardInUse.current.key);
    cardInUse.current?.scrollBack(card);
    if (hasNewResults.current && !card && list.current) scrollToTop(list.current, stickyTop);
    cardInUse.current = null;
    hasNewResults.current = false;
    // Only when the list changes, not when the sticky bars do.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [data, removedMember, pages]);

  const setHovered = (card: HTMLElement | null) => {
    const key = keyOfAnchor(card);
    freeze.setInteraction({
      isOverList: true,
      hovered: key && card ? { key, height: card.offsetHeight } : null,
    });
    if (store.getState().removedMember && key) store.setState({ removedMember: null });
  };
  return {
    ref: list,
    onPointerOver: ({ target }: PointerEvent) => {
      const isPlaceholder = target instanceof Element && target.closest('[data-removed]');
      if (!isPlaceholder) setHovered(findAnchor(target));
    },
    onPointerLeave: () => {
      freeze.setInteraction({ isOverList: false, hovered: null });
      if (store.getState().removedMember) store.setState({ removedMember: null });
    },
    onFocus: (event: FocusEvent) => {
      const editedKey = isTextField(event) ? (keyOfAnchor(findAnchor(event.target)) ?? null) : null;
      freeze.setInteraction({ editedKey });
    },
    onBlur: () => freeze.setInteraction({ editedKey: null }),
  };
}
