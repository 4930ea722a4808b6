import { createContext, useContext } from 'react';

interface FieldDescription {
  labelId?: string | undefined;
  errorId?: string | undefined;
  required?: boolean;
  hasError?: boolean;
}

/** Label, error and state that `GeneralFormField` provides to its control. */
export const FieldContext = createContext<FieldDescription>({});

/** ARIA attributes for the focusable element of a control. `ownName` replaces the label of the form field. */
export function useFieldAttributes(ownName?: string) {
  const { labelId, errorId, required, hasError } = useContext(FieldContext);
  return {
    'aria-label': ownName,
    'aria-labelledby': ownName ? undefined : labelId,
    'aria-describedby': errorId,
    'aria-required': required || undefined,
    'aria-invalid': hasError || undefined,
  };
}

/** For controls whose accessible name is their value (a select, a date): label and error become the description. */
export function useFieldDescription() {
  const { labelId, errorId, required, hasError } = useContext(FieldContext);
  return {
    'aria-describedby': [labelId, errorId].filter(Boolean).join(' ') || undefined,
    'aria-required': required || undefined,
    'aria-invalid': hasError || undefined,
  };
}
