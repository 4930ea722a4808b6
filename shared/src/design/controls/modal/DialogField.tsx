import { GeneralInput, type GeneralInputProps } from '../input/GeneralInput';

interface DialogFieldProps extends Pick<
  GeneralInputProps,
  'value' | 'onChangeText' | 'placeholder' | 'editable' | 'keyboardType' | 'autoFocus'
> {
  label: string;
  onSubmit: () => unknown;
}

/** The text field of a dialog with a single input; Enter submits it. */
export const DialogField = ({ label, onSubmit, ...input }: DialogFieldProps) => (
  <GeneralInput
    {...input}
    accessibilityLabel={label}
    blurOnSubmit={false}
    backgroundColor="bg_1"
    borderColor="var(--c-border-1)"
    borderRadius={8}
    paddingVertical={10}
    fontSize={14}
    onSubmitEditing={() => void onSubmit()}
  />
);
