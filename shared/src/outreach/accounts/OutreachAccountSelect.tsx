import { ChevronDown, Plus, X } from 'lucide-react';
import { useRef, useState } from 'react';
import {
  DROPDOWN_ITEM_HEIGHT,
  GeneralDropdownEmpty,
  GeneralDropdownItem,
  GeneralDropdownPanel,
  useDropdownKeyboard,
} from '@/design/controls/dropdown';
import face from '@/design/controls/field-face.module.css';
import { GeneralPressable } from '@/design/controls/pressable';
import { SelectPopover, useComboboxProps } from '@/design/controls/select';
import { classes } from '@/design/controls/style';
import { formatReadOnlyAccount, isUsableAccount, resolveOptionAvailability } from './account-options';
import styles from './accounts.module.css';
import type { OutreachAccountSelectProps } from './props';

/**
 * Selects the account that an assistant sends from. Accounts that are unusable or used by another assistant are
 * disabled.
 */
export function OutreachAccountSelect(props: OutreachAccountSelectProps) {
  const { value, options, onChange, placeholder, locked, readOnly, hasError = false } = props;
  const { emptyLabel = '暂无可用账号', footerAction } = props;
  const isFixed = !!locked || !!readOnly;
  const [isOpen, setOpen] = useState(false);
  const open = isOpen && !isFixed;
  const list = useRef<HTMLDivElement>(null);
  const chosenIndex = options.findIndex(({ id }) => id === value);
  const chosen = options[chosenIndex];
  const availabilities = options.map(resolveOptionAvailability);

  const commit = (index: number) => {
    const option = options[index];
    if (!option || !availabilities[index]?.available) return;
    onChange(option.id);
    setOpen(false);
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: options.length,
    onOpenChange: setOpen,
    onCommit: commit,
    getSelectedIndex: () => chosenIndex,
    listRef: list,
    rowHeight: DROPDOWN_ITEM_HEIGHT,
  });
  const combobox = useComboboxProps(keyboard, open, hasError);
  const content = (
    <>
      <span className={classes(styles.chosen, !chosen && face['placeholder'])}>
        {chosen?.label ?? (readOnly ? formatReadOnlyAccount(value) : placeholder)}
      </span>
      {chosen && isUsableAccount(chosen) ? <span className={styles.connected}>已连接</span> : null}
      <span className={styles.spacer} />
    </>
  );
  if (isFixed)
    return (
      <div className={classes(face['face'], face['readOnly'], hasError && face['wrong'])}>{content}</div>
    );
  return (
    <SelectPopover
      visible={open}
      onOpenChange={setOpen}
      content={
        <GeneralDropdownPanel
          ariaLabel="账号选项列表"
          listRef={list}
          id={keyboard.listId}
          footer={
            footerAction ? (
              <GeneralPressable
                className={styles.add}
                focusable={false}
                onPress={() => {
                  setOpen(false);
                  footerAction.onPress();
                }}
              >
                <Plus size={16} aria-hidden />
                {footerAction.label}
              </GeneralPressable>
            ) : null
          }
        >
          {availabilities.some(({ available }) => available) ? null : (
            <GeneralDropdownEmpty label={emptyLabel} />
          )}
          {options.map(({ id, label }, index) => {
            const { available = false, occupiedBy = '' } = availabilities[index] ?? {};
            return (
              <GeneralDropdownItem
                key={id}
                id={keyboard.getOptionId(index)}
                label={label}
                note={occupiedBy ? `已被「${occupiedBy}」使用` : undefined}
                disabled={!available}
                selected={id === value}
                active={index === keyboard.activeIndex}
                onPress={() => commit(index)}
              />
            );
          })}
        </GeneralDropdownPanel>
      }
    >
      <GeneralPressable
        accessibilityRole="combobox"
        accessibilityLabel={chosen?.label ?? placeholder}
        focusRing="none"
        onPress={keyboard.handleTriggerPress}
        className={classes(face['face'], styles.trigger, hasError && face['wrong'])}
        webDomProps={combobox}
      >
        {content}
        {value === null ? null : (
          <GeneralPressable
            className={styles.clear}
            accessibilityLabel="清除所选账号"
            onPress={() => {
              onChange(null);
              setOpen(false);
            }}
          >
            <X size={14} aria-hidden />
          </GeneralPressable>
        )}
        <ChevronDown className={styles.chevron} size={16} aria-hidden />
      </GeneralPressable>
    </SelectPopover>
  );
}
