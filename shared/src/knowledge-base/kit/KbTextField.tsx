import { GeneralInput, type GeneralInputProps } from '@/design/controls/input';

interface KbTextFieldProps extends Pick<
  GeneralInputProps,
  'value' | 'placeholder' | 'editable' | 'maxLength' | 'invalid' | 'accessibilityLabel' | 'testID' | 'style'
> {
  onChange: (text: string) => void;
  /** Enter was pressed; an input method's own is not meant. */
  onSubmit: () => void;
  onEscape?: () => void;
  /** It is what the user came for. */
  takesFocus?: boolean;
  /** For a web address. */
  isAddress?: boolean;
  /** It stands in a box that its surroundings draw. */
  isBare?: boolean;
}
/** A text of one line, sent with Enter. */
export const KbTextField = ({
  onChange,
  onSubmit,
  onEscape,
  takesFocus = false,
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
