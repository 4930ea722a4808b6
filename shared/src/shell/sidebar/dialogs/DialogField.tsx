/*
 * Wraps the shared input with the look of a dialog field and passes Enter on to the dialog.
 */
import { GeneralInput } from '@/design/controls/input';

interface DialogFieldProps {
  /**
   * Read by assistive technology only; the visible hint is `placeholder`.
   */
  label: string;
  placeholder: string;
  value: string;
  onChange: (text: string) => void;
  /**
   * Its result is dropped, even a promise, so it must handle its own failures.
   */
  onSubmit: () => unknown;
}

/** The one field of a dialog; Enter answers it. */
export const DialogField = ({ label, placeholder, value, onChange, onSubmit }: DialogFieldProps) => (
  <GeneralInput
    value={value}
    onChangeText={onChange}
    placeholder={placeholder}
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
