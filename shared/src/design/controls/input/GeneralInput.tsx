import { CircleAlert } from 'lucide-react';
import {
  useEffect,
  useId,
  useImperativeHandle,
  useRef,
  useState,
  type CSSProperties,
  type FocusEvent,
  type InputHTMLAttributes,
  type KeyboardEvent,
  type MouseEvent,
  type Ref,
} from 'react';
import { isTouchOnly } from '@/platform/platform';
import { Spinner } from '../loading/Spinner';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { classes, flattenStyle, type DomProps, type StyleProp } from '../style';
import { isComposing } from './composition';
import { useFieldAttributes } from './field-context';
import styles from './input.module.css';
import { inputMode, toHalfWidth, type KeyboardType } from './keyboard-type';
import { useComposedText } from './useComposedText';

export type TextField = HTMLInputElement | HTMLTextAreaElement;

export interface GeneralInputProps {
  label?: string | undefined;
  value: string;
  onChangeText: (text: string) => void;
  placeholder?: string | undefined;
  /** "phone" shows "+86" before the text. */
  type?: 'phone' | 'otp' | 'normal';
  focusBorder?: boolean;
  required?: boolean;
  showError?: boolean;
  /** Sets `aria-invalid` without changing the appearance. */
  invalid?: boolean;
  errorMessage?: string | undefined;
  /** With `required`: shows the error when the field is left empty. */
  autoError?: boolean;
  onBlur?: (event: FocusEvent<TextField>) => void;
  onFocus?: (event: FocusEvent<TextField>) => void;
  /** Not called for keys that belong to an input method. */
  onKeyPress?: (event: KeyboardEvent<TextField>) => void;
  onSubmitEditing?: ((event: { nativeEvent: { text: string } }) => void) | undefined;
  /**
   * Whether Enter commits and blurs the field; by default true outside of a `<form>`. In a text area Enter inserts a new
   * line unless this is set.
   */
  blurOnSubmit?: boolean | undefined;
  onContentSizeChange?: (event: { nativeEvent: { contentSize: { width: number; height: number } } }) => void;
  multiline?: boolean;
  numberOfLines?: number | undefined;
  secureTextEntry?: boolean;
  keyboardType?: KeyboardType;
  autoFocus?: boolean;
  editable?: boolean;
  maxLength?: number | undefined;
  showLimitLength?: boolean;
  center?: boolean;
  flex?: boolean;
  /** "bg_1", "bg_2", "bg_3" or a colour. */
  backgroundColor?: string;
  otpConfig?: { text: string; onPress: () => void; disabled?: boolean; loading?: boolean } | undefined;
  paddingVertical?: number;
  paddingHorizontal?: number;
  borderColor?: string;
  borderRadius?: number;
  fontSize?: number;
  lineHeight?: number;
  height?: number | undefined;
  minHeight?: number | undefined;
  /** The field grows with its text up to this height. */
  maxHeight?: number | undefined;
  style?: StyleProp;
  accessibilityLabel?: string | undefined;
  testID?: string | undefined;
  /** Additional attributes of the input element. */
  webDomProps?: DomProps<InputHTMLAttributes<HTMLInputElement>> | undefined;
  ref?: Ref<TextField>;
}

const DEFAULT_INPUT_ERROR = '请检查输入内容';

const background = (name: string): string =>
  /^bg_[123]$/.test(name) ? `var(--c-${name.replace('_', '-')})` : name;

/** Zero-width characters in copied numbers and addresses; a mail address that contains one does not work. */
const INVISIBLE = /[\u200B\u200E\u200F\u202A-\u202E\u2060\uFEFF]/g;

/** A controlled text field with an optional label; a text area with `multiline`. */
export function GeneralInput({
  label,
  value,
  onChangeText,
  placeholder,
  type = 'normal',
  focusBorder = true,
  required = false,
  showError = false,
  invalid = false,
  errorMessage,
  autoError = false,
  onBlur,
  onFocus,
  onKeyPress,
  onSubmitEditing,
  multiline = false,
  blurOnSubmit,
  onContentSizeChange,
  numberOfLines = 1,
  secureTextEntry = false,
  keyboardType = 'default',
  autoFocus = false,
  editable = true,
  maxLength,
  showLimitLength = true,
  center = false,
  flex = false,
  backgroundColor = 'bg_3',
  otpConfig,
  paddingVertical = 16,
  paddingHorizontal = 16,
  borderColor = 'transparent',
  borderRadius = 16,
  fontSize = 16,
  lineHeight = fontSize * 1.5,
  height,
  minHeight = height,
  maxHeight,
  style,
  accessibilityLabel,
  testID,
  webDomProps,
  ref,
}: GeneralInputProps) {
  const id = useId();
  const field = useRef<TextField>(null);
  useImperativeHandle(ref, () => field.current as TextField);
  const [touched, setTouched] = useState(false);
  const composed = useComposedText(value, (text) =>
    onChangeText(multiline ? text : toHalfWidth(text.replace(INVISIBLE, ''), keyboardType)),
  );
  const frame = useFieldAttributes(accessibilityLabel);
  const failed = showError || (autoError && required && touched && value === '');

  useEffect(() => {
    const element = field.current;
    if (!element || !onContentSizeChange) return;
    const { scrollWidth: width, scrollHeight } = element;
    onContentSizeChange({ nativeEvent: { contentSize: { width, height: scrollHeight } } });
    // Runs only when the text changes; the callback is usually a new function on every render.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [composed.value]);

  const keyDown = (event: KeyboardEvent<TextField>) => {
    if (isComposing(event)) return;
    onKeyPress?.(event);
    if (event.key !== 'Enter' || event.shiftKey || event.defaultPrevented) return;
    if (multiline && !blurOnSubmit) return;
    if (onSubmitEditing || multiline) event.preventDefault();
    onSubmitEditing?.({ nativeEvent: { text: event.currentTarget.value } });
    if (!(blurOnSubmit ?? !event.currentTarget.form)) return;
    event.currentTarget.blur();
    // On touch screens the blur hides the keyboard. Elsewhere the focus returns, so that further typing is not lost.
    if (!isTouchOnly() && document.activeElement === document.body)
      event.currentTarget.focus({ preventScroll: true });
  };
  // A press on the padding focuses the field.
  const focusField = (event: MouseEvent<HTMLElement>) => {
    if ((event.target as Element).closest('input,textarea,button,a,[role=button]')) return;
    event.preventDefault();
    field.current?.focus();
  };

  const shared = {
    id,
    ...frame,
    'aria-labelledby': label ? undefined : frame['aria-labelledby'],
    'aria-invalid': failed || invalid || frame['aria-invalid'],
    'aria-required': required || frame['aria-required'],
    'aria-describedby': failed ? `${id}-error` : frame['aria-describedby'],
    'data-testid': testID,
    'data-sw-ring': 'none',
    // Prevents the browser from filling the login password into mailbox settings.
    autoComplete: secureTextEntry ? 'new-password' : undefined,
    ...(webDomProps as object),
    ...composed,
    className: classes(styles['text'], center && styles['center'], otpConfig && styles['beforeButton']),
    placeholder,
    autoFocus,
    maxLength,
    readOnly: !editable,
    autoCapitalize: 'none',
    inputMode: inputMode(keyboardType),
    onKeyDown: keyDown,
    onFocus,
    onBlur: (event: FocusEvent<TextField>) => {
      onBlur?.(event);
      setTouched(true);
    },
  };
  const row: CSSProperties & Record<`--${string}`, string> = {
    '--row-border': borderColor,
    '--text-size': `${fontSize}px`,
    '--text-line': `${lineHeight}px`,
    '--text-lines': String(multiline ? numberOfLines : 1),
    background: background(backgroundColor),
    borderRadius,
    // The padding includes the border.
    padding: `${Math.max(paddingVertical - 1, 0)}px ${Math.max(paddingHorizontal - 1, 0)}px`,
    height,
    minHeight,
    maxHeight,
  };
  return (
    // Only extends the clickable area; the input element handles keys.
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions
    <div
      className={classes(styles['field'], flex && styles['flex'])}
      style={flattenStyle(style)}
      onMouseDown={focusField}
    >
      {label ? (
        <label className={styles['label']} htmlFor={id}>
          {label}
          {required ? (
            <span className={styles['mark']} aria-hidden>
              {' *'}
            </span>
          ) : null}
        </label>
      ) : null}
      <div
        className={classes(
          styles['row'],
          multiline && styles['multiline'],
          maxHeight !== undefined && styles['grows'],
          focusBorder && styles['focusBorder'],
          failed && styles['failed'],
          !editable && styles['locked'],
        )}
        style={row}
      >
        {type === 'phone' ? <span className={styles['prefix']}>+86</span> : null}
        {multiline ? (
          <textarea {...shared} ref={field as Ref<HTMLTextAreaElement>} rows={numberOfLines} />
        ) : (
          <input
            {...shared}
            ref={field as Ref<HTMLInputElement>}
            type={secureTextEntry ? 'password' : 'text'}
          />
        )}
        {multiline && maxLength !== undefined && showLimitLength ? (
          <span className={styles['counter']}>{`${value.length}/${maxLength}`}</span>
        ) : null}
        {otpConfig ? (
          <GeneralPressable
            className={styles['code']}
            hoverType="opacity"
            disabled={otpConfig.disabled || otpConfig.loading}
            disabledOpecity={1}
            onPress={otpConfig.onPress}
          >
            {otpConfig.loading ? <Spinner size={14} /> : null}
            {otpConfig.text}
          </GeneralPressable>
        ) : null}
      </div>
      {failed ? (
        <div className={styles['error']} id={`${id}-error`} role="alert">
          <CircleAlert size={14} color="#FF0000" aria-hidden />
          {errorMessage || DEFAULT_INPUT_ERROR}
        </div>
      ) : null}
    </div>
  );
}
