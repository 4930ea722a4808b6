import { SIDEBAR_WIDTH_RATIO } from '@/design/values/chat-layout';

/** Fixed width for the "flush" presentation, in px. */
export const REPORT_SHEET_WIDTH = 480;
const REPORT_SHEET_DEFAULT_WIDTH_RATIO = 0.4;
const MIN_WIDTH = 320;

export function sheetWidthLimits(windowWidth: number): { min: number; max: number } {
  const min = Math.min(MIN_WIDTH, Math.max(260, windowWidth * SIDEBAR_WIDTH_RATIO));
  return { min, max: Math.max(min, windowWidth * 0.6) };
}

/**
 * Clamps the sheet's width to the window. The caller stores the result, so a width lost in a narrow window
 * does not come back.
 */
export function fitSheetWidth(width: number | null, windowWidth: number): number {
  const { min, max } = sheetWidthLimits(windowWidth);
  const requestedWidth = width ?? Math.max(MIN_WIDTH, windowWidth * REPORT_SHEET_DEFAULT_WIDTH_RATIO);
  return Math.max(min, Math.min(max, requestedWidth));
}
