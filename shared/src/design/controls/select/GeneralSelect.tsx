import { ChevronDown } from 'lucide-react';
import { useRef, useState } from 'react';
import {
  DROPDOWN_MIN_WIDTH,
  GeneralDropdownEmpty,
  GeneralDropdownItem,
  GeneralDropdownPanel,
  useDropdownKeyboard,
} from '../dropdown';
import { GeneralPopover } from '../popover';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import styles from './select.module.css';
import type { SelectOption } from './select-option';
import { useComboboxProps } from './useComboboxProps';
import { useTypeAhead } from './useTypeAhead';

export interface GeneralSelectProps<Value extends string = string> {
  value: Value | null | undefined;
  options: readonly (SelectOption & { value: Value })[];
  onChange: (value: Value) => void;
  placeholder?: string;
  hasError?: boolean;
  disabled?: boolean;
  readOnly?: boolean;
}

/** Picks one value from a list. */
export function GeneralSelect<Value extends string = string>({
  value,
  options,
  onChange,
  placeholder = '请选择',
  hasError = false,
  disabled = false,
  readOnly = false,
}: GeneralSelectProps<Value>) {
  const [wanted, setOpen] = useState(false);
  const open = wanted && !disabled && !readOnly;
  const list = useRef<HTMLDivElement>(null);
  const selectedIndex = options.findIndex((option) => option.value === value);
  const label = options[selectedIndex]?.label;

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
  });

  const combobox = useComboboxProps(keyboard, open, hasError);
  const typeAhead = useTypeAhead(
    options.map((option) => option.label),
    open ? keyboard.activeIndex : selectedIndex,
    (index) => (open ? keyboard.setActiveIndex(index) : keyboard.openWith(index)),
  );
  if (readOnly) {
    return (
      <div className={styles['readOnly']}>
        <span className={styles['value']}>{label ?? '—'}</span>
      </div>
    );
  }
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={setOpen}
      disabled={disabled}
      placement="bottom-start"
      offset={6}
      matchTriggerWidth
      matchTriggerMinWidth={DROPDOWN_MIN_WIDTH}
      content={
        <GeneralDropdownPanel ariaLabel="选项列表" listRef={list} id={keyboard.listId}>
          {options.map((option, index) => (
            <GeneralDropdownItem
              key={option.value}
              id={keyboard.getOptionId(index)}
              label={option.label}
              selected={index === selectedIndex}
              active={index === keyboard.activeIndex}
              onLayout={keyboard.registerItemLayout(index)}
              onPress={() => commit(index)}
            />
          ))}
          {options.length === 0 ? <GeneralDropdownEmpty /> : null}
        </GeneralDropdownPanel>
      }
    >
      <GeneralPressable
        accessibilityRole="combobox"
        accessibilityLabel={label ?? placeholder}
        disabled={disabled}
        focusRing="none"
        onPress={keyboard.handleTriggerPress}
        className={classes(styles['trigger'], hasError && styles['error'])}
        webDomProps={{
          ...combobox,
          onKeyDown: (event) => {
            combobox?.onKeyDown?.(event);
            typeAhead(event);
          },
        }}
      >
        <span className={classes(styles['value'], label === undefined && styles['placeholder'])}>
          {label ?? placeholder}
        </span>
        <ChevronDown className={styles['chevron']} size={16} aria-hidden />
      </GeneralPressable>
    </GeneralPopover>
  );
}
