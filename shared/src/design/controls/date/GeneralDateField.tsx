/*
 * Shows a date or a placeholder as a button that opens the browser's date picker, plus a clear
 * button while a date is set. The parent owns the value; the picker and the clear button both
 * report through onChange. The trigger element serves as the picker's anchor and takes the focus
 * after clearing.
 */
import { Calendar, X } from 'lucide-react';
import { useRef } from 'react';
import face from '../field-face.module.css';
import { useFieldDescription } from '../input';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import styles from './date-field.module.css';
import { openWebDatePicker } from './open-web-date-picker';

interface GeneralDateFieldProps {
  /** "2025-03-09", or the empty text for no date. */
  value: string;
  onChange: (date: string) => void;
  placeholder?: string;
  min?: string | undefined;
  max?: string | undefined;
}

/**
 * Used when the trigger is not mounted or measures zero in width or height, so the picker still
 * gets an anchor with a size.
 */
const FALLBACK_ANCHOR = { x: 0, y: 0, width: 160, height: 44 };

/** A date field that opens the browser's date picker. */
export function GeneralDateField({ value, onChange, placeholder = '不限', min, max }: GeneralDateFieldProps) {
  const trigger = useRef<HTMLDivElement>(null);
  const frame = useFieldDescription();
  const open = () => {
    // Measured at each press, because scrolling or a layout change moves the trigger.
    const { x, y, width, height } = trigger.current?.getBoundingClientRect() ?? FALLBACK_ANCHOR;
    const anchor = width > 0 && height > 0 ? { x, y, width, height } : FALLBACK_ANCHOR;
    openWebDatePicker({ value, min, max, onChange, anchor });
  };
  return (
    <div className={classes(face['face'], styles['shell'])}>
      <GeneralPressable
        ref={trigger}
        className={styles['trigger']}
        hoverType="opacity"
        focusRing="none"
        accessibilityLabel={value || placeholder}
        onPress={open}
        webDomProps={{
          'aria-haspopup': 'dialog',
          'aria-describedby': frame['aria-describedby'],
          'data-face-focus': true,
        }}
      >
        <span className={classes(face['value'], !value && face['placeholder'])}>{value || placeholder}</span>
        <Calendar className={face['icon']} size={16} aria-hidden />
      </GeneralPressable>
      {value ? (
        <GeneralPressable
          className={styles['clear']}
          accessibilityLabel="清除日期"
          onPress={() => {
            onChange('');
            // The clear button disappears once the value is empty, and the focus would be lost
            // with it.
            trigger.current?.focus();
          }}
        >
          <X size={14} aria-hidden />
        </GeneralPressable>
      ) : null}
    </div>
  );
}
