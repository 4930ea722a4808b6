export const DROPDOWN_MAX_HEIGHT = 280;
export const DROPDOWN_ITEM_HEIGHT = 40;
export const DROPDOWN_MIN_WIDTH = 160;
