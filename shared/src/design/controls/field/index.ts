export { GeneralFormField, type GeneralFormFieldProps } from './GeneralFormField';
export { FIELD_COL_MIN_WIDTH, GeneralFormFieldRow } from './GeneralFormFieldRow';
export { GeneralSearchInput, type GeneralSearchInputProps } from './GeneralSearchInput';
export { GeneralTextInput, type GeneralTextInputProps } from './GeneralTextInput';
