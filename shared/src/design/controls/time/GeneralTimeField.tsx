import { Clock } from 'lucide-react';
import { useId, useRef, useState, type KeyboardEvent, type SyntheticEvent } from 'react';
import face from '../field-face.module.css';
import { isComposing, useFieldDescription } from '../input';
import { GeneralPopover, type PopoverPlacement } from '../popover';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import {
  formatTimeValue,
  parseTimeValue,
  TIME_FIELD_HOUR_OPTIONS,
  TIME_FIELD_MINUTE_OPTIONS,
} from './time-value';
import styles from './time.module.css';
import { TimePickerColumn } from './TimePickerColumn';

export interface GeneralTimeFieldProps {
  /** "09:30"; other formats are shown unchanged. */
  value: string | null | undefined;
  onChange: (time: string) => void;
  disabled?: boolean;
  readOnly?: boolean;
  hasError?: boolean;
  label?: string | undefined;
  placeholder?: string;
  fullWidth?: boolean;
  borderRadius?: number;
  placement?: PopoverPlacement;
  /** Formats the value for display. */
  formatDisplay?: ((value: string) => string) | undefined;
}

const COLUMN = {
  activeBackground: 'var(--c-bg-3)',
  activeTextStyle: { color: 'var(--c-brand-text)', fontWeight: 600 },
};
const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();

/** A time of day, picked in two columns for hours and minutes. */
export function GeneralTimeField({
  value,
  onChange,
  disabled = false,
  readOnly = false,
  hasError = false,
  label,
  placeholder = '选择时间',
  fullWidth = false,
  borderRadius = 8,
  placement = 'bottom-start',
  formatDisplay,
}: GeneralTimeFieldProps) {
  const [openState, setOpen] = useState(false);
  const open = openState && !disabled && !readOnly;
  const labelId = useId();
  const frame = useFieldDescription();
  const columns = useRef<HTMLDivElement>(null);
  const text = value?.trim() ?? '';
  const displayText = text ? (formatDisplay?.(value ?? '') ?? text) : placeholder;
  const { hour, minute } = parseTimeValue(value);

  const keyDown = (event: KeyboardEvent) => {
    if (isComposing(event)) return;
    if (event.key === 'Enter') {
      event.preventDefault();
      setOpen(false);
    } else if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') {
      event.preventDefault();
      const lists = columns.current?.querySelectorAll<HTMLElement>('[role=listbox]');
      lists?.[event.key === 'ArrowLeft' ? 0 : 1]?.focus();
    }
  };
  const className = classes(face['face'], styles['face'], hasError && face['wrong']);
  const valueText = (
    <span className={classes(face['value'], !text && face['placeholder'])}>{displayText}</span>
  );
  const field = readOnly ? (
    <div className={classes(className, face['readOnly'])} style={{ borderRadius }}>
      {valueText}
    </div>
  ) : (
    <GeneralPopover
      visible={open}
      onOpenChange={setOpen}
      disabled={disabled}
      placement={placement}
      content={
        // Handles the keys that both columns share: Enter and the horizontal arrows.
        // oxlint-disable-next-line jsx-a11y/no-static-element-interactions
        <div
          ref={columns}
          className={styles['picker']}
          onKeyDown={keyDown}
          onWheel={stopPropagation}
          onTouchMove={stopPropagation}
        >
          <TimePickerColumn
            {...COLUMN}
            accessibilityLabel="小时"
            options={TIME_FIELD_HOUR_OPTIONS}
            selected={hour}
            visible={open}
            takesFocus
            onSelect={(next) => onChange(formatTimeValue(next, minute))}
          />
          <span className={styles['colon']} aria-hidden>
            :
          </span>
          <TimePickerColumn
            {...COLUMN}
            accessibilityLabel="分钟"
            options={TIME_FIELD_MINUTE_OPTIONS}
            selected={minute}
            visible={open}
            onSelect={(next) => onChange(formatTimeValue(hour, next))}
          />
        </div>
      }
    >
      <GeneralPressable
        className={className}
        style={{ borderRadius }}
        hoverType="opacity"
        focusRing="none"
        disabled={disabled}
        accessibilityLabel={displayText}
        onPress={() => setOpen(true)}
        webDomProps={{
          'aria-haspopup': 'dialog',
          'aria-expanded': open,
          'aria-describedby': label ? labelId : frame['aria-describedby'],
        }}
      >
        {valueText}
        <Clock className={face['icon']} size={16} aria-hidden />
      </GeneralPressable>
    </GeneralPopover>
  );
  return (
    <div className={classes(styles['field'], fullWidth && styles['fullWidth'])}>
      {label ? (
        <span id={labelId} className={styles['label']}>
          {label}
        </span>
      ) : null}
      {field}
    </div>
  );
}
