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
  /** "09:30"; looser times are shown as they are. */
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
  /** Turns a time into the text that is shown. */
  formatDisplay?: ((value: string) => string) | undefined;
}

const COLUMN = {
  activeBackground: 'var(--c-bg-3)',
  activeTextStyle: { color: 'var(--c-brand-text)', fontWeight: 600 },
};
const keepInside = (event: SyntheticEvent) => event.stopPropagation();

/** A time of day, picked from a column of hours and one of minutes. */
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
  const [wanted, setOpen] = useState(false);
  const open = wanted && !disabled && !readOnly;
  const labelId = useId();
  const frame = useFieldDescription();
  const columns = useRef<HTMLDivElement>(null);
  const text = value?.trim() ?? '';
  const shown = text ? (formatDisplay?.(value ?? '') ?? text) : placeholder;
  const { hour, minute } = parseTimeValue(value);

  const keyDown = (event: KeyboardEvent) => {
    if (isComposing(event)) return;
    if (event.key === 'Enter') {
      event.preventDefault();
      setOpen(false);
    } else if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') {
      event.preventDefault();
      const both = columns.current?.querySelectorAll<HTMLElement>('[role=listbox]');
      both?.[event.key === 'ArrowLeft' ? 0 : 1]?.focus();
    }
  };
  const look = classes(face['face'], styles['face'], hasError && face['wrong']);
  const words = <span className={classes(face['value'], !text && face['placeholder'])}>{shown}</span>;
  const field = readOnly ? (
    <div className={classes(look, face['readOnly'])} style={{ borderRadius }}>
      {words}
    </div>
  ) : (
    <GeneralPopover
      visible={open}
      onOpenChange={setOpen}
      disabled={disabled}
      placement={placement}
      content={
        // The columns have the keys of the choice; Enter and the arrows between them are theirs together.
        // oxlint-disable-next-line jsx-a11y/no-static-element-interactions
        <div
          ref={columns}
          className={styles['picker']}
          onKeyDown={keyDown}
          onWheel={keepInside}
          onTouchMove={keepInside}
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
        className={look}
        style={{ borderRadius }}
        hoverType="opacity"
        focusRing="none"
        disabled={disabled}
        accessibilityLabel={shown}
        onPress={() => setOpen(true)}
        webDomProps={{
          'aria-haspopup': 'dialog',
          'aria-expanded': open,
          'aria-describedby': label ? labelId : frame['aria-describedby'],
        }}
      >
        {words}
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
