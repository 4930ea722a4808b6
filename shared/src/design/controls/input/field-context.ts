import { createContext, useContext } from 'react';

interface FieldDescription {
  labelId?: string | undefined;
  errorId?: string | undefined;
  required?: boolean;
  hasError?: boolean;
}

/** What the frame around a control knows about it; a control without a name of its own takes the frame's label. */
export const FieldContext = createContext<FieldDescription>({});

/** The naming attributes for the element of a control that takes the focus. */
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

/** For controls whose name is their value (a select, a date): the frame's label and error describe them instead. */
export function useFieldDescription() {
  const { labelId, errorId, required, hasError } = useContext(FieldContext);
  return {
    'aria-describedby': [labelId, errorId].filter(Boolean).join(' ') || undefined,
    'aria-required': required || undefined,
    'aria-invalid': hasError || undefined,
  };
}
