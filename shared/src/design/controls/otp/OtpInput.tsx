import type { ClipboardEvent } from 'react';
import { useComposedText } from '../input/useComposedText';
import { classes } from '../style';
import { OTP_LENGTH, readOneTimeCode } from './one-time-code';
import styles from './otp.module.css';

const BOXES = Array.from({ length: OTP_LENGTH }, (_, index) => index);

/**
 * Input for a one-time code: six boxes below one invisible text field, so that a pasted code fills them all. Reports
 * text as typed; the caller keeps the digits and submits a complete code.
 */
export function OtpInput({
  value,
  onChangeText,
  disabled = false,
  accessibilityLabel = '验证码',
}: {
  value: string;
  onChangeText: (text: string) => void;
  disabled?: boolean;
  accessibilityLabel?: string;
}) {
  const composed = useComposedText(value, onChangeText);
  /** Extracts the code from a pasted message, which `maxLength` would cut off. */
  const paste = (event: ClipboardEvent<HTMLInputElement>) => {
    const code = readOneTimeCode(event.clipboardData.getData('text'));
    if (disabled || code.length < OTP_LENGTH) return;
    event.preventDefault();
    onChangeText(code);
  };
  return (
    <div className={classes(styles['code'], disabled && styles['disabled'])}>
      {BOXES.map((index) => (
        <span
          key={index}
          className={classes(styles['box'], index === value.length && styles['active'])}
          aria-hidden
        >
          {value[index] ?? (index === value.length ? <i className={styles['caret']} /> : null)}
        </span>
      ))}
      <input
        {...composed}
        className={styles['entry']}
        aria-label={accessibilityLabel}
        data-sw-ring="none"
        type="text"
        inputMode="numeric"
        autoComplete="one-time-code"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the code is the only input of this step
        autoFocus
        maxLength={OTP_LENGTH}
        readOnly={disabled}
        onPaste={paste}
        onFocus={(event) => event.currentTarget.select()}
      />
    </div>
  );
}
