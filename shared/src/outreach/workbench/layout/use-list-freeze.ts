import { useEffect, useLayoutEffect, useRef, type FocusEvent, type PointerEvent } from 'react';
import { useBoard, useBoardState } from '../board/board-context';
import { NO_INTERACTION } from '../board/list-freeze';

/** Marks an element that keeps its position under the pointer: a company, or the pager below a list. */
export const pagerAnchor = (agentId: number) => ({ 'data-member': `pager:${agentId}` });
/** Attribute of the element that scrolls the board. */
export const SCROLLER = 'data-workbench-scroller';
const TEXT_FIELDS = 'textarea, [contenteditable="true"], input:not([type="checkbox"])';

const cardOf = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('[data-member]') : null;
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
  return bottom > 0 && top < window.innerHeight ? cardOf(focused)?.dataset['member'] : undefined;
}

/**
 * Reports pointer and focus to the board, and corrects the scroll position when companies above the hovered one
 * appear or disappear.
 */
export function useListFreeze() {
  const { store, freeze } = useBoard();
  const list = useRef<HTMLDivElement>(null);
  const anchor = useRef<{ key: string; top: number } | null>(null);
  const data = useBoardState((state) => state.data);
  const removedMember = useBoardState((state) => state.removedMember);
  const pages = useBoardState((state) => state.pages);
  const find = (key: string) => list.current?.querySelector<HTMLElement>(`[data-member="${key}"]`);

  useEffect(
    () =>
      store.subscribe((now, before) => {
        if (
          now.data === before.data &&
          now.removedMember === before.removedMember &&
          now.pages === before.pages
        )
          return;
        // Runs before React renders, so the card is still at its old position.
        const { hovered, editing } = freeze.getInteraction();
        const key = editing ?? hovered?.key ?? focusedCompany();
        const card = key ? find(key) : null;
        anchor.current = key && card ? { key, top: card.getBoundingClientRect().top } : null;
      }),
    [store, freeze],
  );
  useLayoutEffect(() => {
    const { current: anchored } = anchor;
    anchor.current = null;
    const card = anchored && find(anchored.key);
    const moved = card ? card.getBoundingClientRect().top - anchored.top : 0;
    const scroller = list.current?.closest(`[${SCROLLER}]`);
    if (moved && scroller) scroller.scrollTop += moved;
  }, [data, removedMember, pages]);

  const setHovered = (card: HTMLElement | null) => {
    const key = card?.dataset['member'];
    freeze.setInteraction({
      ...freeze.getInteraction(),
      isOverList: true,
      hovered: key && card ? { key, height: card.offsetHeight } : null,
    });
    if (store.getState().removedMember && key) store.setState({ removedMember: null });
  };
  return {
    ref: list,
    onPointerOver: ({ target }: PointerEvent) => {
      const isPlaceholder = target instanceof Element && target.closest('[data-removed]');
      if (!isPlaceholder) setHovered(cardOf(target));
    },
    onPointerLeave: () => {
      freeze.setInteraction({ ...NO_INTERACTION, editing: freeze.getInteraction().editing });
      if (store.getState().removedMember) store.setState({ removedMember: null });
    },
    onFocus: (event: FocusEvent) => {
      const editing = isTextField(event) ? (cardOf(event.target)?.dataset['member'] ?? null) : null;
      freeze.setInteraction({ ...freeze.getInteraction(), editing });
    },
    onBlur: () => freeze.setInteraction({ ...freeze.getInteraction(), editing: null }),
  };
}
