/*
 * Shows the label of one selected option in a trigger and opens a list to pick another. The caller
 * owns the value; only the open state lives here. A press on a row and a choice by keyboard end in
 * the same function, which reports the value and closes the list. Typed letters take a separate
 * path: they move to a matching option without committing it.
 */
import { ChevronDown } from 'lucide-react';
import { useRef, useState } from 'react';
import { DROPDOWN_ITEM_HEIGHT, GeneralDropdownPanel, useDropdownKeyboard } from '../dropdown';
import face from '../field-face.module.css';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import { OptionRows } from './OptionRows';
import styles from './select.module.css';
import type { SelectOption } from './select-option';
import { SelectPopover } from './SelectPopover';
import { useComboboxProps } from './useComboboxProps';
import { useTypeAhead } from './useTypeAhead';

interface GeneralSelectProps<Value extends string = string> {
  /**
   * Null, undefined and values without an option all lead to the placeholder, unless `text` is
   * given.
   */
  value: Value | null | undefined;
  /**
   * The intersection limits option values to `Value`, so `onChange` hands out the caller's narrow
   * type instead of any string.
   */
  options: readonly (SelectOption & { value: Value })[];
  onChange: (value: Value) => void;
  placeholder?: string;
  /** Replaces the option's label in the control, for example by a shorter text. */
  text?: string;
  /** The accessible name; not needed in a `GeneralFormField`, which provides its label. */
  name?: string;
  hasError?: boolean;
  disabled?: boolean;
  /**
   * Shows only the text, without trigger and list; a dash stands for a missing value.
   */
  readOnly?: boolean;
  /** Shown before the value when there is no label, such as in list filters. */
  caption?: string;
  /** Highlights a filter that is active. */
  isSet?: boolean;
  /** The accessible name of the list. */
  listLabel?: string;
  /** Minimum width of the list, if the control is narrower. */
  minListWidth?: number;
}

/** Selects one value from a list. */
export function GeneralSelect<Value extends string = string>({
  value,
  options,
  onChange,
  placeholder = '请选择',
  text,
  name,
  hasError = false,
  disabled = false,
  readOnly = false,
  caption,
  isSet = false,
  listLabel = '选项列表',
  minListWidth,
}: GeneralSelectProps<Value>) {
  const [openState, setOpen] = useState(false);
  // Derived, so that the list disappears at once if the control becomes disabled or read-only
  // while it is open.
  const open = openState && !disabled && !readOnly;
  const list = useRef<HTMLDivElement>(null);
  // -1 if nothing matches. Rows are marked by this index, so if two options share a value, only
  // the first appears selected.
  const selectedIndex = options.findIndex((option) => option.value === value);
  // Stays undefined without a selection, as `options[-1]` does not exist. The placeholder, its
  // style and the dash of the read-only view depend on that.
  const label = text ?? options[selectedIndex]?.label;

  // Ignores an index without an option, so an empty list stays open and reports nothing. Picking
  // the current option again still calls `onChange`.
  const commit = (index: number) => {
    const option = options[index];
    if (!option) return;
    onChange(option.value);
    setOpen(false);
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: options.length,
    onOpenChange: setOpen,
    onCommit: commit,
    getSelectedIndex: () => selectedIndex,
    listRef: list,
    rowHeight: DROPDOWN_ITEM_HEIGHT,
  });

  const combobox = useComboboxProps(keyboard, open, hasError);
  // The search starts from the active row while the list is open and from the selected option
  // while it is closed. A match becomes the active row, or opens the list at that row; neither
  // branch calls `commit`.
  const typeAhead = useTypeAhead(
    options.map((option) => option.label),
    open ? keyboard.activeIndex : selectedIndex,
    (index) => (open ? keyboard.setActiveIndex(index) : keyboard.openWith(index)),
  );
  // Must stay below the hooks, as React requires the same hooks in each render.
  if (readOnly) {
    return (
      <div className={classes(face['face'], face['readOnly'])}>
        <span className={face['value']}>{label ?? '—'}</span>
      </div>
    );
  }
  return (
    <SelectPopover
      visible={open}
      onOpenChange={setOpen}
      disabled={disabled}
      minWidth={minListWidth}
      content={
        <GeneralDropdownPanel ariaLabel={listLabel} listRef={list} id={keyboard.listId}>
          <OptionRows
            options={options}
            keyboard={keyboard}
            listRef={list}
            isSelected={(_, index) => index === selectedIndex}
            onPress={commit}
          />
        </GeneralDropdownPanel>
      }
    >
      <GeneralPressable
        accessibilityRole="combobox"
        accessibilityLabel={[name ?? caption, label ?? placeholder].filter(Boolean).join('：')}
        disabled={disabled}
        focusRing="none"
        onPress={keyboard.handleTriggerPress}
        className={classes(
          face['face'],
          styles['trigger'],
          hasError && face['wrong'],
          isSet && styles['set'],
        )}
        webDomProps={{
          ...combobox,
          // Replaces the handler from the spread above, so that one has to be called explicitly.
          // It runs first, and type-ahead gets the same event afterwards.
          onKeyDown: (event) => {
            combobox?.onKeyDown?.(event);
            typeAhead(event);
          },
        }}
      >
        {caption ? <span className={styles['caption']}>{caption}</span> : null}
        <span className={classes(face['value'], label === undefined && face['placeholder'])}>
          {label ?? placeholder}
        </span>
        <ChevronDown className={styles['chevron']} size={16} aria-hidden />
      </GeneralPressable>
    </SelectPopover>
  );
}
