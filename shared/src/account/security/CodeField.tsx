import { GeneralFormField } from '@/design/controls/field';
import { GeneralInput, type GeneralInputProps } from '@/design/controls/input';
import { codeButtonText, type CodeWait } from './code-request';

/** The style of the fields in these forms. */
export const FIELD = {
  backgroundColor: 'bg_1',
  borderColor: 'var(--c-border-1)',
  borderRadius: 8,
  paddingVertical: 9,
  paddingHorizontal: 12,
  fontSize: 14,
  lineHeight: 20,
} as const satisfies Partial<GeneralInputProps>;

interface CodeFieldProps {
  label?: string;
  /** Hides the label, except from screen readers. */
  hidesLabel?: boolean;
  value: string;
  onChange: (code: string) => void;
  placeholder?: string;
  wait: CodeWait;
  onSend: () => unknown;
  /** There is no address to send a code to. */
  cannotSend?: boolean;
  /** Replaces the button's default text. */
  sendText?: string | undefined;
  editable?: boolean;
  error?: string;
}

/** A field for a one-time code, with a button that requests one. */
export const CodeField = (props: CodeFieldProps) => {
  const { label = '验证码', wait, error = '', placeholder = '请输入验证码', editable = true } = props;
  const field = (
    <GeneralInput
      {...FIELD}
      value={props.value}
      onChangeText={props.onChange}
      placeholder={placeholder}
      keyboardType="number-pad"
      accessibilityLabel={props.hidesLabel ? label : undefined}
      webDomProps={{ autoComplete: 'one-time-code' }}
      editable={editable}
      otpConfig={{
        text: props.sendText ?? codeButtonText(wait),
        onPress: () => void props.onSend(),
        disabled: wait.isSending || wait.seconds > 0 || (props.cannotSend ?? false),
      }}
    />
  );
  if (props.hidesLabel) return field;
  return (
    <GeneralFormField label={label} required hasError={error !== ''} errorText={error}>
      {field}
    </GeneralFormField>
  );
};
