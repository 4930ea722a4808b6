export const DEFAULT_OFFSET = 8;
export const DEFAULT_SAFE_MARGIN = 12;
export const DEFAULT_MATCH_TRIGGER_MIN_WIDTH = 160;
export const POPOVER_OPEN_MS = 160;
export const POPOVER_CLOSE_MS = 120;
export const POPOVER_SLIDE_DISTANCE = 6;
export const DEFAULT_ARROW_SIZE = 8;
