/*
 * Shows the selected values as chips in a trigger and opens a panel with a search, the matching
 * options and, if allowed, an input for custom entries. The caller owns the selection; open state,
 * search text and draft live here. Presses, keys, chips and custom entries all go through one
 * function that records the new list before it reports it, so that quick successive changes add
 * up. Row indices exchanged with the keyboard hook and the panel refer to the filtered options,
 * not to the full list.
 */
import { ChevronDown } from 'lucide-react';
import { useEffect, useRef, useState, type CSSProperties } from 'react';
import { DROPDOWN_ITEM_HEIGHT, useDropdownKeyboard } from '../dropdown';
import face from '../field-face.module.css';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import { DEFAULT_CUSTOM_INPUT_PLACEHOLDER } from './custom-input-placeholder';
import { addCustomEntry, removeValue, toggleAll, toggleValue } from './multi-selection';
import { MultiSelectPanel } from './MultiSelectPanel';
import { SelectChip } from './SelectChip';
import styles from './select.module.css';
import { filterOptions, getOptionLabels, type SelectOption } from './select-option';
import { SelectPopover } from './SelectPopover';
import { useComboboxProps } from './useComboboxProps';

export interface GeneralMultiSelectProps {
  /** In order of selection; values without an option are custom entries. */
  value: readonly string[];
  /**
   * Values should be unique, as they serve as React keys of the rows.
   */
  options: readonly SelectOption[];
  /**
   * Receives the whole new list, not the difference; the caller must pass it back as `value`.
   */
  onChange: (value: string[]) => void;
  placeholder?: string;
  hasError?: boolean;
  disabled?: boolean;
  /**
   * Replaces the control by plain chips without remove buttons, or by a dash if nothing is
   * selected. Colors and the error state have no effect then.
   */
  readOnly?: boolean;
  /**
   * Only controls the input for new entries. Existing values without an option are shown either
   * way.
   */
  allowCustom?: boolean;
  customInputPlaceholder?: string | undefined;
  backgroundColor?: string | undefined;
  borderColor?: string | undefined;
}

/** Selects several values from a searchable list; optionally accepts custom entries. */
export function GeneralMultiSelect({
  value,
  options,
  onChange,
  placeholder = '请选择',
  hasError = false,
  disabled = false,
  readOnly = false,
  allowCustom = false,
  customInputPlaceholder = DEFAULT_CUSTOM_INPUT_PLACEHOLDER,
  backgroundColor,
  borderColor,
}: GeneralMultiSelectProps) {
  const [openState, setOpenState] = useState(false);
  const [search, setSearch] = useState('');
  const [draft, setDraft] = useState('');
  // Derived, so that the list disappears at once if the control becomes disabled or read-only
  // while it is open.
  const open = openState && !disabled && !readOnly;
  const list = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLDivElement>(null);

  // Several changes may happen before the next render; each must build on the previous one.
  const latest = useRef(value);
  // Takes over a selection that the caller changes from outside, such as a form reset.
  useEffect(() => {
    latest.current = value;
  }, [value]);
  // Stores the list before reporting it. If the cells `a` and `b` are pasted while `DE` is
  // selected, the first call gives `DE, a` and the second `DE, a, b`; building on the `value` prop
  // would lose `a`.
  const change = (next: string[]) => {
    latest.current = next;
    onChange(next);
  };

  // Closing drops the search and the draft, so the next opening starts with the full list.
  const setOpen = (next: boolean) => {
    setOpenState(next);
    if (next) return;
    setSearch('');
    setDraft('');
  };
  const shown = filterOptions(options, search);
  // An index without a row, such as -1 when nothing matches the search, changes nothing.
  const toggle = (index: number) => {
    const option = shown[index];
    if (option) change(toggleValue(latest.current, option.value));
  };
  // Clears the draft even if the text is blank or already selected. The same text may arrive
  // twice, for example on Enter and on blur; the second time `addCustomEntry` returns null and the
  // caller is not notified.
  const commitCustomEntry = (text: string) => {
    setDraft('');
    const next = addCustomEntry(latest.current, text);
    if (next) change(next);
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: shown.length,
    onOpenChange: setOpen,
    onCommit: toggle,
    // The first selected row in list order, not the value selected first: with rows DE, FR, IT and
    // the selection IT, FR it is 1.
    getSelectedIndex: () => shown.findIndex((option) => value.includes(option.value)),
    commitOnSpace: true,
    listRef: list,
    rowHeight: DROPDOWN_ITEM_HEIGHT,
  });

  const combobox = useComboboxProps(keyboard, open, hasError);
  // Has one label per value in the same order, so an index into the labels also fits `value`.
  const labels = getOptionLabels(options, value);
  const chips = labels.map((label, index) => (
    <SelectChip
      key={value[index]}
      label={label}
      disabled={disabled}
      onRemove={
        readOnly
          ? undefined
          : () => {
              // The pressed button vanishes together with its chip, so the focus is moved to the
              // trigger.
              change(removeValue(latest.current, value[index] ?? ''));
              trigger.current?.focus();
            }
      }
    />
  ));
  const style: CSSProperties & Record<`--${string}`, string | undefined> = {
    background: backgroundColor,
    '--face-border': borderColor,
  };
  // Must stay below the hooks, as React requires the same hooks in each render.
  if (readOnly) {
    return (
      <div className={classes(face['face'], face['readOnly'], styles['wraps'])}>
        {chips.length > 0 ? <span className={styles['chips']}>{chips}</span> : '—'}
      </div>
    );
  }
  return (
    <SelectPopover
      visible={open}
      onOpenChange={setOpen}
      disabled={disabled}
      content={
        <MultiSelectPanel
          keyboard={keyboard}
          listRef={list}
          options={shown}
          value={value}
          search={search}
          onSearch={(text) => {
            setSearch(text);
            // `shown` still belongs to the previous text here, so the matches are computed anew.
            // Without a match the index is -1, and Enter in the search toggles nothing.
            keyboard.setActiveIndex(filterOptions(options, text).length > 0 ? 0 : -1);
            if (list.current) list.current.scrollTop = 0;
          }}
          onToggle={toggle}
          onToggleAll={() =>
            change(
              toggleAll(
                latest.current,
                shown.map((option) => option.value),
              ),
            )
          }
          onClear={() => change([])}
          onClose={() => {
            // The press does not blur the custom input, so its text is committed here.
            commitCustomEntry(draft);
            setOpen(false);
          }}
          customEntry={
            allowCustom
              ? { draft, placeholder: customInputPlaceholder, onDraft: setDraft, onCommit: commitCustomEntry }
              : undefined
          }
        />
      }
    >
      <GeneralPressable
        ref={trigger}
        accessibilityRole="combobox"
        accessibilityLabel={labels.join('、') || placeholder}
        disabled={disabled}
        hoverType="shadow"
        focusRing="none"
        onPress={keyboard.handleTriggerPress}
        className={classes(face['face'], styles['trigger'], styles['wraps'], hasError && face['wrong'])}
        style={style}
        webDomProps={combobox}
      >
        <span className={styles['chips']}>
          {chips.length > 0 ? (
            chips
          ) : (
            <span className={classes(face['value'], face['placeholder'])}>{placeholder}</span>
          )}
        </span>
        <ChevronDown className={styles['chevron']} size={16} aria-hidden />
      </GeneralPressable>
    </SelectPopover>
  );
}
