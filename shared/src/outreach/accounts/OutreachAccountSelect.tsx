import { ChevronDown, Plus, X } from 'lucide-react';
import { useState } from 'react';
import { GeneralDropdownEmpty } from '@/design/controls/dropdown';
import face from '@/design/controls/field-face.module.css';
import { GeneralPressable } from '@/design/controls/pressable';
import { SelectPopover, useOptionList } from '@/design/controls/select';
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
  const chosen = options.find(({ id }) => id === value);

  const list = useOptionList({
    name: '账号选项列表',
    options: options.map((option) => {
      const { available, occupiedBy } = resolveOptionAvailability(option);
      const note = occupiedBy && `已被「${occupiedBy}」使用`;
      return { value: option.id, label: option.label, note, disabled: !available };
    }),
    chosen: chosen ? [chosen.id] : [],
    onChoose: onChange,
    open,
    onOpenChange: setOpen,
    hasError,
    notice: options.some((option) => resolveOptionAvailability(option).available) ? null : (
      <GeneralDropdownEmpty label={emptyLabel} />
    ),
    footer: footerAction ? (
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
    ) : null,
  });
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
    <SelectPopover visible={open} onOpenChange={setOpen} content={list.content}>
      <GeneralPressable
        accessibilityRole="combobox"
        accessibilityLabel={chosen?.label ?? placeholder}
        focusRing="none"
        {...list.trigger}
        className={classes(face['face'], styles.trigger, hasError && face['wrong'])}
      >
        {content}
        {value === null ? null : (
          <GeneralPressable
            className={styles.clear}
            accessibilityLabel="清除所选账号"
            // When a button below the select disappears, the focus moves up: another press of Enter would clear the account.
            webDomProps={{ 'data-tab-only': true }}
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
