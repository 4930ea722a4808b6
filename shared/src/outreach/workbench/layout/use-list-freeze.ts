import { useEffect, useLayoutEffect, useRef, type FocusEvent, type PointerEvent } from 'react';
import { useBoard, useBoardState } from '../board/board-context';
import { NO_INTERACTION } from '../board/list-freeze';
import { memberSelectionKey } from '../model/member-key';
import { isPoolCardDetailDisabled } from '../model/pool-status';

/** Attributes that keep the pager below a list in place under the pointer, like the card of a company. */
export const pagerAnchor = (agentId: number) => ({ 'data-anchor-key': `pager:${agentId}` });
/** Attribute of the element that scrolls the board. */
export const SCROLLER = 'data-workbench-scroller';
const TEXT_FIELDS = 'textarea, [contenteditable="true"], input:not([type="checkbox"])';

const topOf = (element: Element): number => element.getBoundingClientRect().top;
/** Scrolls back to the top of a list if the sticky bars cover it. */
export function scrollToTop(list: Element, stickyTop: number): void {
  const scroller = list.closest(`[${SCROLLER}]`);
  const hidden = scroller ? topOf(scroller) + stickyTop - topOf(list) : 0;
  if (scroller && hidden > 0) scroller.scrollTop -= hidden;
}

/** The company or pager that contains an element. */
const findAnchor = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('[data-anchor-key]') : null;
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
  return bottom > 0 && top < window.innerHeight ? findAnchor(focused)?.dataset['anchorKey'] : undefined;
}

/**
 * Reports pointer and focus to the board, and corrects the scroll position when companies above the hovered one
 * appear or disappear. Search results are shown from the top if the user is not interacting with one of them.
 */
export function useListFreeze(stickyTop: number) {
  const { store, freeze } = useBoard();
  const list = useRef<HTMLDivElement>(null);
  const anchor = useRef<{ key: string; element: Element; top: number } | null>(null);
  const hasNewResults = useRef(false);
  const data = useBoardState((state) => state.data);
  const removedMember = useBoardState((state) => state.removedMember);
  const pages = useBoardState((state) => state.pages);
  const find = (key: string) => list.current?.querySelector<HTMLElement>(`[data-anchor-key="${key}"]`);

  useEffect(
    () =>
      store.subscribe((state, previous) => {
        if (
          state.data === previous.data &&
          state.removedMember === previous.removedMember &&
          state.pages === previous.pages
        )
          return;
        if (previous.previousView && !state.previousView) hasNewResults.current = true;
        // Runs before React renders, so the card is still at its old position.
        const { hovered, editedKey } = freeze.getInteraction();
        const key = editedKey ?? hovered?.key ?? focusedCompany();
        // Nothing can be pressed in a company without a plan; holding it would hide the plans that appear above.
        const member = previous.data?.members.find((one) => memberSelectionKey(one) === key);
        const card = key && !(member && isPoolCardDetailDisabled(member)) ? find(key) : null;
        const { activeElement: focused } = document;
        // A reply can also make the card longer above the text that the user is editing.
        const element = editedKey && focused && card?.contains(focused) ? focused : card;
        anchor.current = key && element ? { key, element, top: topOf(element) } : null;
      }),
    [store, freeze],
  );
  useLayoutEffect(() => {
    // A field that disappears with the focus reports no blur, and its company would never be updated again.
    if (!list.current?.contains(document.activeElement))
      freeze.setInteraction({ ...freeze.getInteraction(), editedKey: null });
    const { current: anchored } = anchor;
    anchor.current = null;
    const card = anchored && find(anchored.key);
    const element = anchored?.element.isConnected ? anchored.element : card;
    const offset = anchored && element ? topOf(element) - anchored.top : 0;
    const scroller = list.current?.closest(`[${SCROLLER}]`);
    if (offset && scroller) scroller.scrollTop += offset;
    if (hasNewResults.current && !card && list.current) scrollToTop(list.current, stickyTop);
    hasNewResults.current = false;
    // Only when the list changes, not when the sticky bars do.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [data, removedMember, pages]);

  const setHovered = (card: HTMLElement | null) => {
    const key = card?.dataset['anchorKey'];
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
      if (!isPlaceholder) setHovered(findAnchor(target));
    },
    onPointerLeave: () => {
      freeze.setInteraction({ ...NO_INTERACTION, editedKey: freeze.getInteraction().editedKey });
      if (store.getState().removedMember) store.setState({ removedMember: null });
    },
    onFocus: (event: FocusEvent) => {
      const editedKey = isTextField(event) ? (findAnchor(event.target)?.dataset['anchorKey'] ?? null) : null;
      freeze.setInteraction({ ...freeze.getInteraction(), editedKey });
    },
    onBlur: () => freeze.setInteraction({ ...freeze.getInteraction(), editedKey: null }),
  };
}
