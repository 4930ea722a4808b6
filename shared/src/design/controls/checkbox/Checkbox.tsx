import type { ReactNode } from 'react';
import { classes } from '../style';
import styles from './checkbox.module.css';

export interface CheckboxProps {
  /** "mixed": some of what it stands for is chosen. */
  checked: boolean | 'mixed';
  onChange: (checked: boolean) => unknown;
  label: string;
  /** Stands before the label. */
  mark?: ReactNode;
  /** The label is only read aloud: the row it stands in says the same. */
  hidesLabel?: boolean;
  disabled?: boolean | undefined;
  /** Why it cannot be ticked, for example. */
  title?: string | undefined;
  className?: string | undefined;
}
interface SwitchProps extends CheckboxProps {
  /** For a switch that a whole part of a form hangs on. */
  size?: 'medium' | 'large';
}

const box = (look: string | undefined, role?: 'switch') =>
  function Box({
    checked,
    onChange,
    label,
    mark,
    hidesLabel,
    disabled,
    title,
    className,
    size,
  }: SwitchProps) {
    return (
      <label className={classes(styles.line, className)} title={title} data-disabled={disabled || undefined}>
        <input
          ref={(input) => {
            if (input) input.indeterminate = checked === 'mixed';
          }}
          type="checkbox"
          role={role}
          className={look}
          data-size={size}
          aria-label={hidesLabel ? label : undefined}
          checked={checked === true}
          disabled={disabled}
          onChange={(event) => onChange(event.target.checked)}
        />
        {mark}
        {hidesLabel ? null : <span className={styles.label}>{label}</span>}
      </label>
    );
  };

/** Chooses something, alone or among others; it takes effect with the button below. */
export const Checkbox: (props: CheckboxProps) => ReactNode = box(styles.box);

/** Turns something on or off, at once. */
export const Switch = box(styles.switch, 'switch');
