/** The action of a key in an open list; null if the list does not handle it. */
type DropdownAction = { move: number } | { commit: number } | null;

interface DropdownKeyState {
  activeIndex: number;
  optionCount: number;
  /** The key was pressed in a text field: only ArrowUp and ArrowDown control the list there. */
  editable: boolean;
  commitOnSpace: boolean;
}

export function resolveDropdownKey(
  key: string,
  { activeIndex, optionCount, editable, commitOnSpace }: DropdownKeyState,
): DropdownAction {
  const last = optionCount - 1;
  if (key === 'ArrowDown' || key === 'ArrowUp') {
    if (optionCount <= 0) return null;
    if (key === 'ArrowDown') return { move: activeIndex >= last ? 0 : activeIndex + 1 };
    return { move: activeIndex <= 0 ? last : activeIndex - 1 };
  }
  if (editable) return null;
  if (key === 'Home' || key === 'End') return optionCount > 0 ? { move: key === 'Home' ? 0 : last } : null;
  if (key === 'Enter' || (key === ' ' && commitOnSpace)) {
    return activeIndex >= 0 && activeIndex <= last ? { commit: activeIndex } : null;
  }
  return null;
}

const isWithin = (index: number, count: number): boolean => index >= 0 && index < count;

/** The initially highlighted row of a list opened by a press. */
export const getPressStartIndex = (selectedIndex: number, optionCount: number): number => {
  if (isWithin(selectedIndex, optionCount)) return selectedIndex;
  return optionCount > 0 ? 0 : -1;
};

/** The initially highlighted row of a list opened by an arrow key: without a selection, ArrowUp starts at the end. */
export const getArrowStartIndex = (key: string, selectedIndex: number, optionCount: number): number => {
  if (isWithin(selectedIndex, optionCount)) return selectedIndex;
  return key === 'ArrowUp' ? optionCount - 1 : Math.min(0, optionCount - 1);
};
