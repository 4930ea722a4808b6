import { useEffect, useLayoutEffect, useRef, type FocusEvent, type PointerEvent } from 'react';
import { useBoard, useBoardState } from '../board/board-context';
import { HAND_AWAY } from '../board/hold-still';

/** What keeps its place under the pointer: a company, or the pager below a list. */
export const pagerKey = (agentId: number) => ({ 'data-member': `pager:${agentId}` });
/** The attribute of the box that scrolls the board. */
export const SCROLLER = 'data-workbench-scroller';
const WRITTEN = 'textarea, [contenteditable="true"], input:not([type="checkbox"])';

const cardOf = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('[data-member]') : null;
/** A mail's text may lie in a tree of its own. */
const isWritten = ({ nativeEvent, target }: FocusEvent): boolean => {
  const [inner] = nativeEvent.composedPath();
  return (inner instanceof Element ? inner : target).matches(WRITTEN);
};

/** The company that the keyboard is at, while it is in view. */
function companyAtKeys(): string | undefined {
  const { activeElement: focused } = document;
  if (!focused?.matches(':focus-visible')) return undefined;
  const { top, bottom } = focused.getBoundingClientRect();
  return bottom > 0 && top < window.innerHeight ? cardOf(focused)?.dataset['member'] : undefined;
}

/** Tells the board where the user's hand is, and keeps what lies under it in its place when companies come or go above. */
export function useStillList() {
  const { store, still } = useBoard();
  const list = useRef<HTMLDivElement>(null);
  const anchor = useRef<{ key: string; top: number } | null>(null);
  const data = useBoardState((state) => state.data);
  const left = useBoardState((state) => state.left);
  const pages = useBoardState((state) => state.pages);
  const find = (key: string) => list.current?.querySelector<HTMLElement>(`[data-member="${key}"]`);

  useEffect(
    () =>
      store.subscribe((now, before) => {
        if (now.data === before.data && now.left === before.left && now.pages === before.pages) return;
        // React draws after this: here the card still stands where the user sees it.
        const { pointed, typing } = still.hand();
        const key = typing ?? pointed?.key ?? companyAtKeys();
        const card = key ? find(key) : null;
        anchor.current = key && card ? { key, top: card.getBoundingClientRect().top } : null;
      }),
    [store, still],
  );
  useLayoutEffect(() => {
    const { current: held } = anchor;
    anchor.current = null;
    const card = held && find(held.key);
    const moved = card ? card.getBoundingClientRect().top - held.top : 0;
    const scroller = list.current?.closest(`[${SCROLLER}]`);
    if (moved && scroller) scroller.scrollTop += moved;
  }, [data, left, pages]);

  const point = (card: HTMLElement | null) => {
    const key = card?.dataset['member'];
    still.move({
      ...still.hand(),
      isOnList: true,
      pointed: key && card ? { key, height: card.offsetHeight } : null,
    });
    if (store.getState().left && key) store.setState({ left: null });
  };
  return {
    ref: list,
    onPointerOver: ({ target }: PointerEvent) => {
      const isPlaceOfLeft = target instanceof Element && target.closest('[data-left]');
      if (!isPlaceOfLeft) point(cardOf(target));
    },
    onPointerLeave: () => {
      still.move({ ...HAND_AWAY, typing: still.hand().typing });
      if (store.getState().left) store.setState({ left: null });
    },
    onFocus: (event: FocusEvent) => {
      const typing = isWritten(event) ? (cardOf(event.target)?.dataset['member'] ?? null) : null;
      still.move({ ...still.hand(), typing });
    },
    onBlur: () => still.move({ ...still.hand(), typing: null }),
  };
}
