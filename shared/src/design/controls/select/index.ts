export { DEFAULT_CUSTOM_INPUT_PLACEHOLDER, formatCustomInputPlaceholder } from './custom-input-placeholder';
export { GeneralMultiSelect } from './GeneralMultiSelect';
export { GeneralSelect } from './GeneralSelect';
export type { SelectOption } from './select-option';
export { SelectPopover } from './SelectPopover';
export { useOptionList } from './useOptionList';
