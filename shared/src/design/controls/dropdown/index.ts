export { DROPDOWN_ITEM_HEIGHT, DROPDOWN_MAX_HEIGHT, DROPDOWN_MIN_WIDTH } from './constants';
export { GeneralDropdownEmpty } from './GeneralDropdownEmpty';
export { GeneralDropdownItem } from './GeneralDropdownItem';
export { GeneralDropdownPanel } from './GeneralDropdownPanel';
export { useDropdownKeyboard } from './useDropdownKeyboard';
