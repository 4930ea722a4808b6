/** Width of the right panel beside a chat, relative to the window and in px. */
export const SIDEBAR_WIDTH_RATIO = 0.35;
const SIDEBAR_MAX_WIDTH = 520;
const CHAT_AREA_MIN_WIDTH_RATIO = 0.55;

/** Space for floating elements above and below a previewed case and a shared chat. */
export const CASE_PREVIEW_BODY_BOTTOM_INSET = 64;

/** Width of the chat column; the composer is 32 px wider. */
export const CHAT_WINDOW_MIN_WIDTH = 350;
export const CHAT_WINDOW_MAX_WIDTH = 1000;

/** Round buttons for offers at the lower right, and their distance to the edge. */
export const COMPACT_BALL_SIZE = 48;
export const OFFERS_MARGIN = 16;

/** Minimum content width for the outline rail. */
export const CHAT_OUTLINE_MIN_CONTENT_WIDTH = 720;
export const CHAT_OUTLINE_MIN_EMBEDDED_WIDTH = 320;
export const CHAT_OUTLINE_EMBEDDED_INSET = 44;

/** Within this distance to the newest message, the message list counts as scrolled to the end. */
export const INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX = 48;
/** Space for a card above the composer: its height plus this gap, or the fallback until it is measured. */
export const INVERTED_CHAT_LIST_COMPOSER_CLEARANCE_GAP = 20;
export const INVERTED_CHAT_LIST_INTERRUPT_CLEARANCE_FALLBACK = 360;

const MIN_INITIAL_WIDTH = 320;

/** Initial, minimum and maximum width of the right panel for a window width. */
export function rightPanelWidths(windowWidth: number): { first: number; min: number; max: number } {
  const share = SIDEBAR_WIDTH_RATIO * windowWidth;
  const available = Math.min(SIDEBAR_MAX_WIDTH, (1 - CHAT_AREA_MIN_WIDTH_RATIO) * windowWidth);
  const min = Math.min(MIN_INITIAL_WIDTH, Math.max(260, share));
  return {
    first: Math.min(Math.max(MIN_INITIAL_WIDTH, share), Math.max(MIN_INITIAL_WIDTH, available)),
    min,
    max: Math.max(min, Math.min(0.6 * windowWidth, available)),
  };
}
