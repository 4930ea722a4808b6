export const DEFAULT_WIDTH = 672;
export const SLIDE_DURATION_MS = 280;
/** Ignores the second click of a double click that opened the sheet. */
export const BACKDROP_ENABLE_DELAY_MS = 320;

/** The slide distance in px; other CSS lengths than "100%" use the default width. */
export function resolvePanelWidth(width: number | string | undefined, windowWidth: number): number {
  if (typeof width === 'number') return width;
  return width === '100%' ? windowWidth : DEFAULT_WIDTH;
}
