import type { ClipboardEvent } from 'react';
import { useComposedText } from '../input/useComposedText';
import { classes } from '../style';
import { OTP_LENGTH, readOneTimeCode } from './one-time-code';
import styles from './otp.module.css';

const BOXES = Array.from({ length: OTP_LENGTH }, (_, index) => index);

/**
 * Six boxes for a one-time code, under one invisible text field: a pasted code fills them all. The owner gets every
 * text as typed, keeps the digits and sends the code once it is whole.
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
  /** The field holds six characters: of a message, the browser would paste only its beginning. */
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
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- it appears when a code was sent: nothing else is to be typed
        autoFocus
        maxLength={OTP_LENGTH}
        readOnly={disabled}
        onPaste={paste}
        onFocus={(event) => event.currentTarget.select()}
      />
    </div>
  );
}
