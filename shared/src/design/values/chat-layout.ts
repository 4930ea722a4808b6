/** Shares of the window and limits of the right-hand panel beside a chat. */
export const SIDEBAR_WIDTH_RATIO = 0.35;
const SIDEBAR_MAX_WIDTH = 520;
const CHAT_AREA_MIN_WIDTH_RATIO = 0.55;

/** Room above and below a previewed case and a shared chat, for what floats there. */
export const CASE_PREVIEW_BODY_BOTTOM_INSET = 64;

/** The chat column; its composer is 32 wider. */
export const CHAT_WINDOW_MIN_WIDTH = 350;
export const CHAT_WINDOW_MAX_WIDTH = 1000;

/** What is on offer floats at the lower right: round buttons, so far from the edge. */
export const COMPACT_BALL_SIZE = 48;
export const OFFERS_MARGIN = 16;

/** The outline rail shows from these widths of the content. */
export const CHAT_OUTLINE_MIN_CONTENT_WIDTH = 720;
export const CHAT_OUTLINE_MIN_EMBEDDED_WIDTH = 320;
export const CHAT_OUTLINE_EMBEDDED_INSET = 44;

/** The message list hangs at its bottom; this near to the newest message it counts as there. */
export const INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX = 48;
/** Room for a card over the composer: its height and this gap, or the fallback until it is measured. */
export const INVERTED_CHAT_LIST_COMPOSER_CLEARANCE_GAP = 20;
export const INVERTED_CHAT_LIST_INTERRUPT_CLEARANCE_FALLBACK = 360;

const SMALLEST_FIRST_WIDTH = 320;

/** First, smallest and largest width of the right-hand panel in a window of this width. */
export function rightPanelWidths(windowWidth: number): { first: number; min: number; max: number } {
  const share = SIDEBAR_WIDTH_RATIO * windowWidth;
  const beside = Math.min(SIDEBAR_MAX_WIDTH, (1 - CHAT_AREA_MIN_WIDTH_RATIO) * windowWidth);
  const min = Math.min(SMALLEST_FIRST_WIDTH, Math.max(260, share));
  return {
    first: Math.min(Math.max(SMALLEST_FIRST_WIDTH, share), Math.max(SMALLEST_FIRST_WIDTH, beside)),
    min,
    max: Math.max(min, Math.min(0.6 * windowWidth, beside)),
  };
}
