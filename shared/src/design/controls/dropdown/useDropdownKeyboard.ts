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
import { moveFocus, useOverlay } from '@/design/overlay';
import { isComposing } from '../input/composition';
import type { LayoutCallback } from '../layout-event';
import { DROPDOWN_ITEM_HEIGHT } from './constants';
import { getArrowStartIndex, getPressStartIndex, resolveDropdownKey } from './dropdown-keys';
import { isEditableTarget } from '../input/is-editable-target';

interface DropdownKeyboardOptions {
  open: boolean;
  optionCount: number;
  onOpenChange: (open: boolean) => void;
  onCommit: (index: number) => void;
  /** Returns the row of the current value, or -1. */
  getSelectedIndex?: (() => number) | undefined;
  commitOnSpace?: boolean;
  /** Moves the focus to the open list. Needed for menus: their button cannot announce the highlighted row. */
  takesFocus?: boolean;
  /** The scrolling list; given to `GeneralDropdownPanel` as well. */
  listRef?: RefObject<HTMLElement | null> | undefined;
  /** The height of all rows. If absent, rows report their positions through `registerItemLayout`. */
  rowHeight?: number | undefined;
}

/** Open lists in opening order; only the last one handles keys. */
const openLists: symbol[] = [];

/** Releasing Space clicks the focused trigger, so the release after selecting a row by Space is suppressed. */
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
 * Keyboard control of an open list. The focus stays on the trigger, the search box or the menu; only the highlight
 * moves, and `activeOptionId` reports it to assistive technology.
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
  // A menu starts at its first row, also when it is opened by the context-menu key.
  const activeIndex = open ? Math.max(index, takesFocus ? 0 : -1) : -1;
  const listId = useId();
  const getOptionId = (row: number) => `${listId}-${row}`;

  useOverlay({ open, kind: 'list', onEscape: () => onOpenChange(false) });

  const opener = useRef<Element | null>(null);
  useEffect(() => {
    if (!open) return;
    opener.current = document.activeElement;
    const target = takesFocus ? listRef?.current : opener.current;
    // Even if the focus stays: a second Enter was meant for the trigger, not for the first row.
    if (target instanceof HTMLElement) moveFocus(target);
  }, [open, takesFocus, listRef]);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (isComposing(event)) return;
    if (event.key === 'Tab' && takesFocus && event.target === listRef?.current) {
      // Tab continues from the button that opened the menu.
      if (opener.current instanceof HTMLElement) opener.current.focus({ preventScroll: true });
      onOpenChange(false);
      event.stopPropagation();
      return;
    }
    const editable = isEditableTarget(event.target);
    const action = resolveDropdownKey(event.key, { activeIndex, optionCount, editable, commitOnSpace });
    if (!action) return;
    event.preventDefault();
    event.stopPropagation();
    if ('move' in action) setActiveIndex(action.move);
    else if (!event.repeat) {
      // Key repeats are ignored: holding the key that opened the list would select its first row.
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
  /** The row to scroll to once its position is known: rows render after the list has opened. */
  const pendingRow = useRef(-1);
  const scrollToPendingRow = useCallback(() => {
    const row = pendingRow.current;
    const top = rowHeight && row >= 0 ? row * rowHeight : offsets.current.get(row);
    if (top === undefined || !listRef?.current) return;
    listRef.current.scrollTop = Math.max(0, top - DROPDOWN_ITEM_HEIGHT);
    pendingRow.current = -1;
  }, [listRef, rowHeight]);
  useEffect(() => {
    if (!open) offsets.current.clear();
    pendingRow.current = activeIndex;
    scrollToPendingRow();
  }, [open, activeIndex, scrollToPendingRow]);
  const registerItemLayout =
    (row: number): LayoutCallback =>
    ({ nativeEvent }) => {
      offsets.current.set(row, nativeEvent.layout.y);
      if (row === pendingRow.current) scrollToPendingRow();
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
    /** Ids for `aria-controls` and `aria-activedescendant` of the trigger. */
    listId,
    getOptionId,
    activeOptionId: activeIndex >= 0 ? getOptionId(activeIndex) : undefined,
  };
}
