import { GeneralInput, type GeneralInputProps } from '@/design/controls/input';

interface KbTextFieldProps extends Pick<
  GeneralInputProps,
  'value' | 'placeholder' | 'editable' | 'maxLength' | 'invalid' | 'accessibilityLabel' | 'testID' | 'style'
> {
  onChange: (text: string) => void;
  /** Called on Enter, except while an input method is composing. */
  onSubmit: () => void;
  onEscape?: () => void;
  /** Focuses the field when it appears. */
  takesFocus: boolean;
  /** For a web address. */
  isAddress?: boolean;
  /** Without border and padding, for use inside a box. */
  isBare?: boolean;
}
/** A single-line text field that submits on Enter. */
export const KbTextField = ({
  onChange,
  onSubmit,
  onEscape,
  takesFocus,
  isAddress = false,
  isBare = false,
  placeholder = isAddress ? '例如 www.example.com' : undefined,
  ...field
}: KbTextFieldProps) => (
  <GeneralInput
    {...field}
    placeholder={placeholder}
    onChangeText={onChange}
    onSubmitEditing={onSubmit}
    onKeyPress={({ key }) => (key === 'Escape' ? onEscape?.() : undefined)}
    blurOnSubmit={false}
    // oxlint-disable-next-line jsx-a11y/no-autofocus -- only where the user has asked for the field
    autoFocus={takesFocus}
    keyboardType={isAddress ? 'url' : 'default'}
    backgroundColor={isBare ? 'transparent' : 'bg_1'}
    borderColor={isBare ? 'transparent' : 'var(--c-border-1)'}
    focusBorder={!isBare}
    borderRadius={8}
    fontSize={14}
    lineHeight={20}
    paddingVertical={8}
    paddingHorizontal={isBare ? 0 : 12}
    webDomProps={{ autoCorrect: 'off', spellCheck: false }}
  />
);
