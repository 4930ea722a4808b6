export { commitComposition, isComposing } from './composition';
export { useComposedText } from './useComposedText';
export { GeneralInput, type GeneralInputProps, type TextField } from './GeneralInput';
export type { KeyboardType } from './keyboard-type';
export { useFieldAttributes, useFieldDescription } from './field-context';
