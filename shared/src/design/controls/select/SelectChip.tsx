/*
 * Shows one selected value as a chip, optionally with a button that removes it. The button is not
 * focusable itself, and its accessible name includes the label, so that the buttons of several
 * chips can be told apart.
 */
import { X } from 'lucide-react';
import { GeneralPressable } from '../pressable';
import styles from './select.module.css';

export function SelectChip({
  label,
  disabled,
  onRemove,
}: {
  label: string;
  /**
   * Keeps the remove button visible but blocks it.
   */
  disabled: boolean;
  /** Called by the remove button, which is only shown if this is set. */
  onRemove: (() => void) | undefined;
}) {
  return (
    <span className={styles['chip']}>
      <span className={styles['chipLabel']}>{label}</span>
      {onRemove ? (
        <GeneralPressable
          className={styles['remove']}
          hoverType="opacity"
          focusable={false}
          disabled={disabled}
          disabledOpecity={1}
          accessibilityLabel={`移除${label}`}
          onPress={onRemove}
        >
          <X size={12} aria-hidden />
        </GeneralPressable>
      ) : null}
    </span>
  );
}
