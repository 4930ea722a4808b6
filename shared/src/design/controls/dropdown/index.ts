export { DROPDOWN_ITEM_HEIGHT, DROPDOWN_MAX_HEIGHT, DROPDOWN_MIN_WIDTH } from './constants';
export { GeneralDropdownEmpty } from './GeneralDropdownEmpty';
export { GeneralDropdownItem, type GeneralDropdownItemProps } from './GeneralDropdownItem';
export { GeneralDropdownPanel, type GeneralDropdownPanelProps } from './GeneralDropdownPanel';
export { useDropdownKeyboard, type DropdownKeyboardOptions } from './useDropdownKeyboard';
