import type { ReactNode } from 'react';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { getAgentFieldErrorText, type AgentFieldKey } from '../../model/validation';
import type { AgentSectionProps } from '../props';

interface FieldState {
  hasError: boolean;
  readOnly: boolean;
}
interface Frame {
  /** The props of the section, with the validation result. */
  section: Pick<AgentSectionProps, 'validation' | 'showErrors' | 'readOnly'>;
  label: string;
  /** The field's key in the validation; omitted for fields that are always valid. */
  field?: AgentFieldKey;
  required?: boolean;
  hint?: string;
}

/** A labelled control of the agent's form with its error text. */
export function AgentField({
  section: { validation, showErrors, readOnly = false },
  label,
  field,
  required = false,
  hint,
  children,
}: Frame & { children: (state: FieldState) => ReactNode }) {
  const errorText = field && getAgentFieldErrorText(validation, showErrors, field);
  const hasError = errorText !== undefined;
  return (
    <GeneralFormField
      label={label}
      required={required}
      readOnly={readOnly}
      hasError={hasError}
      errorText={errorText}
      helperText={hint}
    >
      {children({ hasError, readOnly })}
    </GeneralFormField>
  );
}

interface TextProps extends Frame {
  value: string | undefined;
  onChange: (text: string) => void;
  placeholder?: string;
  /** Makes the input multiline, with this initial height. */
  lines?: number;
}
export const AgentTextField = ({ value = '', onChange, placeholder = '', lines, ...frame }: TextProps) => (
  <AgentField {...frame}>
    {(state) => (
      <GeneralTextInput
        {...state}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        {...(lines ? { multiline: true, autoGrow: true, minHeight: 24 + lines * 20 } : {})}
      />
    )}
  </AgentField>
);
