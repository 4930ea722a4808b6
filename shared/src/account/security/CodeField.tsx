import { GeneralFormField } from '@/design/controls/field';
import { GeneralInput, type GeneralInputProps } from '@/design/controls/input';
import { codeButtonText, type CodeWait } from './code-request';

/** The look of the fields in these forms. */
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
  /** The placeholder says enough; the label is only read aloud. */
  hidesLabel?: boolean;
  value: string;
  onChange: (code: string) => void;
  placeholder?: string;
  wait: CodeWait;
  onSend: () => unknown;
  /** There is nobody to send a code to. */
  cannotSend?: boolean;
  /** In place of the button's own text. */
  sendText?: string | undefined;
  editable?: boolean;
  error?: string;
}

/** A one-time code, and beside it the button that asks for one. */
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
