export { commitComposition, isComposing } from './composition';
export { useComposedText } from './useComposedText';
export { DEFAULT_INPUT_ERROR, GeneralInput, type GeneralInputProps, type TextField } from './GeneralInput';
export type { KeyboardType } from './keyboard-type';
export { FieldContext, useFieldAttributes, useFieldDescription } from './field-context';
