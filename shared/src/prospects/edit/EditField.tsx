import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import type { KeyboardType } from '@/design/controls/input';
import { pasteAs } from '@/design/controls/input/paste-as';
import styles from './edit.module.css';

interface EditFieldProps {
  label: string;
  value: string;
  error?: string | undefined;
  placeholder?: string | undefined;
  /** Shown below the field if there is no error. */
  hint?: string | undefined;
  required?: boolean | undefined;
  /** Height of the input in px. */
  height?: number;
  keyboardType?: KeyboardType;
  /** Contains several entries, separated by commas. */
  isList?: boolean | undefined;
  onChange: (text: string) => void;
  onLeave?: (() => void) | undefined;
}

/** Separates cells pasted from a spreadsheet with commas; they would become one entry. */
const pasteCells = pasteAs((text) => {
  const cells = text.split(/[\t\r\n]+/).map((cell) => cell.trim());
  return cells.filter(Boolean).join(', ');
});

export const EditField = ({
  label,
  value,
  error,
  placeholder,
  hint,
  required = false,
  height,
  keyboardType,
  isList = false,
  onChange,
  onLeave,
}: EditFieldProps) => (
  <div className={styles.field} onBlur={onLeave} onPaste={isList ? pasteCells : undefined}>
    <GeneralFormField label={label} required={required} hasError={Boolean(error)} errorText={error}>
      <GeneralTextInput
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        minHeight={height}
        keyboardType={keyboardType}
      />
    </GeneralFormField>
    {hint && !error ? <p>{hint}</p> : null}
  </div>
);
