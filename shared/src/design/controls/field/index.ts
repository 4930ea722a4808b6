export { GeneralFormField } from './GeneralFormField';
export { FIELD_COL_MIN_WIDTH, GeneralFormFieldRow } from './GeneralFormFieldRow';
export { GeneralSearchInput } from './GeneralSearchInput';
export { GeneralTextInput } from './GeneralTextInput';
