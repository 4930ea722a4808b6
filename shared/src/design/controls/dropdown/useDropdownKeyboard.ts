import {
  useCallback,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
  type KeyboardEvent as ReactKeyboardEvent,
  type RefObject,
} from 'react';
import { useOverlay } from '@/design/overlay';
import { isComposing } from '../input/composition';
import type { LayoutCallback } from '../layout-event';
import { DROPDOWN_ITEM_HEIGHT } from './constants';
import { getArrowStartIndex, getPressStartIndex, resolveDropdownKey } from './dropdown-keys';
import { isEditableTarget } from '../input/is-editable-target';

export interface DropdownKeyboardOptions {
  open: boolean;
  optionCount: number;
  onOpenChange: (open: boolean) => void;
  onCommit: (index: number) => void;
  /** The row of the current value, -1 for none. */
  getSelectedIndex?: (() => number) | undefined;
  commitOnSpace?: boolean;
  /** The list itself has the focus while it is open: a menu's button could not tell which row is highlighted. */
  takesFocus?: boolean;
  /** The scrolling list; given to `GeneralDropdownPanel` as well. */
  listRef?: RefObject<HTMLElement | null> | undefined;
  /** Height of every row. Absent: rows differ and tell their places through `registerItemLayout`. */
  rowHeight?: number | undefined;
}

/** Lists in the order of their opening: a list inside a pop-over has the keys to itself. */
const openLists: symbol[] = [];

/** Space presses a focused trigger when it is released; after it took a row, that release must reach nobody. */
function swallowNextSpaceRelease(): void {
  const swallow = (event: KeyboardEvent) => {
    window.removeEventListener('keyup', swallow, true);
    if (event.key !== ' ') return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('keyup', swallow, true);
}

/**
 * The keyboard of an open list. The focus stays in one place, on the trigger, in a search box or on the menu; the
 * highlighted row moves instead, and `activeOptionId` tells assistive technology which one it is.
 */
export function useDropdownKeyboard({
  open,
  optionCount,
  onOpenChange,
  onCommit,
  getSelectedIndex = () => -1,
  takesFocus = false,
  commitOnSpace = takesFocus,
  listRef,
  rowHeight,
}: DropdownKeyboardOptions) {
  const [index, setActiveIndex] = useState(-1);
  const activeIndex = open ? index : -1;
  const listId = useId();
  const getOptionId = (row: number) => `${listId}-${row}`;

  useOverlay({ open, kind: 'list', onEscape: () => onOpenChange(false) });

  const opener = useRef<Element | null>(null);
  useEffect(() => {
    if (!open || !takesFocus) return;
    opener.current = document.activeElement;
    listRef?.current?.focus({ preventScroll: true });
  }, [open, takesFocus, listRef]);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // Escape is shared out by the overlays; keys of an input method pick a word.
    if (event.key === 'Escape' || isComposing(event)) return;
    if (event.key === 'Tab' && takesFocus && event.target === listRef?.current) {
      // On from the button, as if the menu had never had the focus.
      if (opener.current instanceof HTMLElement) opener.current.focus({ preventScroll: true });
      onOpenChange(false);
      event.stopPropagation();
      return;
    }
    const editable = isEditableTarget(event.target);
    const action = resolveDropdownKey(event.key, { activeIndex, optionCount, editable, commitOnSpace });
    if (!action || action === 'close') return;
    event.preventDefault();
    event.stopPropagation();
    if ('move' in action) setActiveIndex(action.move);
    else if (!event.repeat) {
      // Held down, the key that opened the list would also take its first row.
      if (event.key === ' ') swallowNextSpaceRelease();
      onCommit(action.commit);
    }
  });
  useEffect(() => {
    if (!open) return;
    const self = Symbol('list');
    openLists.push(self);
    const listen = (event: KeyboardEvent) => {
      if (openLists.at(-1) === self) onKeyDown(event);
    };
    document.addEventListener('keydown', listen, true);
    return () => {
      openLists.splice(openLists.indexOf(self), 1);
      document.removeEventListener('keydown', listen, true);
      setActiveIndex(-1);
    };
  }, [open]);

  const offsets = useRef(new Map<number, number>());
  /** The row to scroll to, as long as its place is not known: rows appear after the list has opened. */
  const awaited = useRef(-1);
  const scrollToAwaited = useCallback(() => {
    const row = awaited.current;
    const top = rowHeight && row >= 0 ? row * rowHeight : offsets.current.get(row);
    if (top === undefined || !listRef?.current) return;
    listRef.current.scrollTop = Math.max(0, top - DROPDOWN_ITEM_HEIGHT);
    awaited.current = -1;
  }, [listRef, rowHeight]);
  useEffect(() => {
    if (!open) offsets.current.clear();
    awaited.current = activeIndex;
    scrollToAwaited();
  }, [open, activeIndex, scrollToAwaited]);
  const registerItemLayout =
    (row: number): LayoutCallback =>
    ({ nativeEvent }) => {
      offsets.current.set(row, nativeEvent.layout.y);
      if (row === awaited.current) scrollToAwaited();
    };

  const openWith = (row: number) => {
    setActiveIndex(row);
    onOpenChange(true);
  };
  return {
    activeIndex,
    setActiveIndex,
    openWith,
    registerItemLayout,
    handleTriggerPress: () => {
      if (!open) openWith(getPressStartIndex(getSelectedIndex(), optionCount));
    },
    handleTriggerKeyDown: (event: ReactKeyboardEvent | KeyboardEvent) => {
      if (open || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') || isComposing(event)) return;
      event.preventDefault();
      openWith(getArrowStartIndex(event.key, getSelectedIndex(), optionCount));
    },
    /** Ids that tie the trigger (`aria-controls`, `aria-activedescendant`) to the panel and its rows. */
    listId,
    getOptionId,
    activeOptionId: activeIndex >= 0 ? getOptionId(activeIndex) : undefined,
  };
}
