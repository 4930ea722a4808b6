import { useId, useMemo, useRef, type ReactNode } from 'react';
import { FieldContext } from '../input/field-context';
import { classes } from '../style';
import styles from './field.module.css';

export interface GeneralFormFieldProps {
  label: string;
  required?: boolean;
  /** Shows the required mark on a read-only field too. */
  forceRequiredMark?: boolean;
  /** Replaces the asterisk. */
  requiredMark?: string;
  helperText?: ReactNode;
  /** Shows the hint on the same line as the label. */
  hintBeside?: boolean;
  hasError?: boolean;
  errorText?: string | undefined;
  readOnly?: boolean;
  children?: ReactNode;
}

/** A form control with its label, hint and error text. */
export function GeneralFormField({
  label,
  required = false,
  forceRequiredMark = false,
  requiredMark = '*',
  helperText,
  hintBeside = false,
  hasError = false,
  errorText,
  readOnly = false,
  children,
}: GeneralFormFieldProps) {
  const id = useId();
  const control = useRef<HTMLDivElement>(null);
  const marked = forceRequiredMark || (required && !readOnly);
  const shownError = hasError && errorText ? errorText : undefined;
  const description = useMemo(
    () => ({ labelId: id, errorId: shownError ? `${id}-error` : undefined, required: marked, hasError }),
    [id, shownError, marked, hasError],
  );
  const focusControl = () =>
    control.current?.querySelector<HTMLElement>('input,textarea,[role=combobox],[tabindex="0"]')?.focus();
  return (
    <div className={styles['frame']}>
      <div className={styles['heading']} data-beside={hintBeside || undefined}>
        {/* Focuses the control by script: `for` does not work for selects, which are not native inputs. */}
        {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
        <span className={classes(styles['label'], hasError && styles['wrong'])} onClick={focusControl}>
          <span id={id}>{label}</span>
          {marked ? (
            <span className={styles['mark']} aria-hidden>
              {` ${requiredMark}`}
            </span>
          ) : null}
        </span>
        {typeof helperText === 'string' && helperText ? (
          <span className={styles['hint']}>{helperText}</span>
        ) : (
          helperText
        )}
      </div>
      <FieldContext value={description}>
        <div ref={control} className={styles['control']}>
          {children}
        </div>
      </FieldContext>
      {shownError ? (
        <div id={`${id}-error`} className={styles['error']} role="alert">
          {shownError}
        </div>
      ) : null}
    </div>
  );
}
