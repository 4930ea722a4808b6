import { useState, type ReactNode } from 'react';
import { classes } from '../style';
import styles from './checkbox.module.css';

interface CheckboxProps {
  /** "mixed": only some of the represented items are selected. */
  checked: boolean | 'mixed';
  onChange: (checked: boolean) => unknown;
  label: string;
  /** Stands before the label. */
  mark?: ReactNode;
  /** Shows the label to screen readers only, for rows that already contain the text. */
  hidesLabel?: boolean;
  disabled?: boolean | undefined;
  /** The tooltip, for example why it is disabled. */
  title?: string | undefined;
  className?: string | undefined;
}
interface SwitchProps extends CheckboxProps {
  /** `large`: for a switch that controls a whole section of a form. */
  size?: 'medium' | 'large';
}

const box = (inputClass: string | undefined, role?: 'switch') =>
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
          className={inputClass}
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

/** Selects an option or a row; a later press on a button applies the selection. */
export const Checkbox: (props: CheckboxProps) => ReactNode = box(styles.box);

const SwitchBox = box(styles.switch, 'switch');

/** Turns something on or off immediately. If `onChange` returns a promise, it shows the choice and ignores others meanwhile. */
export function Switch({ checked, onChange, ...props }: SwitchProps) {
  const [pending, setPending] = useState<boolean | null>(null);
  const change = (isOn: boolean) => {
    if (pending !== null) return;
    const result = onChange(isOn);
    if (!(result instanceof Promise)) return;
    setPending(isOn);
    void result.finally(() => setPending(null));
  };
  return <SwitchBox {...props} checked={pending ?? checked} onChange={change} />;
}
