/*
 * Renders only the rows in view and fills the space above and below with empty blocks, so that the
 * scroll height matches the full list.
 */
import type { RefObject } from 'react';
import {
  DROPDOWN_ITEM_HEIGHT,
  GeneralDropdownEmpty,
  GeneralDropdownItem,
  type useDropdownKeyboard,
} from '../dropdown';
import type { SelectOption } from './select-option';
import { useVisibleRows } from './useVisibleRows';

interface OptionRowsProps {
  options: readonly SelectOption[];
  keyboard: ReturnType<typeof useDropdownKeyboard>;
  listRef: RefObject<HTMLDivElement | null>;
  multiple?: boolean;
  /**
   * The index counts from the start of `options`, not from the first rendered row; the same holds
   * for `onPress`.
   */
  isSelected: (option: SelectOption, index: number) => boolean;
  onPress: (index: number) => void;
  emptyLabel?: string | undefined;
}

/**
 * Relies on every row being exactly `DROPDOWN_ITEM_HEIGHT` high; otherwise the rows would shift
 * while scrolling.
 */
const spacer = (rows: number) =>
  rows > 0 ? <div role="presentation" style={{ height: rows * DROPDOWN_ITEM_HEIGHT }} /> : null;

/** The virtualized rows of a select; lists may have thousands of options. */
export function OptionRows({
  options,
  keyboard,
  listRef,
  multiple = false,
  isSelected,
  onPress,
  emptyLabel,
}: OptionRowsProps) {
  // `end` is exclusive. For rows 10 to 29 of 400 the blocks stand for 10 and 370 rows.
  const [first, end] = useVisibleRows(listRef, options.length);
  if (options.length === 0) return <GeneralDropdownEmpty label={emptyLabel} />;
  return (
    <>
      {spacer(first)}
      {options.slice(first, end).map((option, offset) => {
        // With `first` at 10, the first rendered row has index 10 and is announced as 11 of 400.
        const index = first + offset;
        return (
          <GeneralDropdownItem
            key={option.value}
            id={keyboard.getOptionId(index)}
            label={option.label}
            multiple={multiple}
            selected={isSelected(option, index)}
            active={index === keyboard.activeIndex}
            position={index + 1}
            total={options.length}
            onPress={() => onPress(index)}
          />
        );
      })}
      {spacer(options.length - end)}
    </>
  );
}
