import type { FocusEvent, PointerEvent } from 'react';
import { useBoard } from '../board/board-context';
import { findAnchor, keyOfAnchor } from './use-kept-position';

const TEXT_FIELDS = 'textarea, [contenteditable="true"], input:not([type="checkbox"])';
/** The mail editor may be in a shadow tree, so `target` is not enough. */
const isTextField = ({ nativeEvent, target }: FocusEvent): boolean => {
  const [inner] = nativeEvent.composedPath();
  return (inner instanceof Element ? inner : target).matches(TEXT_FIELDS);
};

/** Event handlers for the list: tell the board which company the user is pointing at or editing (`board/list-freeze.ts`). */
export function useInteraction() {
  const { store, freeze } = useBoard();
  const hidePlaceholder = () => {
    if (store.getState().removedMember) store.setState({ removedMember: null });
  };
  return {
    onPointerOver: ({ target }: PointerEvent) => {
      const isPlaceholder = target instanceof Element && target.closest('[data-removed]');
      if (isPlaceholder) return;
      const anchor = findAnchor(target);
      const key = keyOfAnchor(anchor);
      freeze.setInteraction({
        isOverList: true,
        hovered: key && anchor ? { key, height: anchor.offsetHeight } : null,
      });
      if (key) hidePlaceholder();
    },
    onPointerLeave: () => {
      freeze.setInteraction({ isOverList: false, hovered: null });
      hidePlaceholder();
    },
    onFocus: (event: FocusEvent) => {
      const editedKey = isTextField(event) ? (keyOfAnchor(findAnchor(event.target)) ?? null) : null;
      freeze.setInteraction({ editedKey });
    },
    onBlur: () => freeze.setInteraction({ editedKey: null }),
  };
}
