export const DEFAULT_WIDTH = 672;
export const SLIDE_DURATION_MS = 280;
/** The press that opened the sheet must not close it. */
export const BACKDROP_ENABLE_DELAY_MS = 320;

/** How far a sheet slides; a width that is neither a number nor the whole window slides by the default. */
export function resolvePanelWidth(width: number | string | undefined, windowWidth: number): number {
  if (typeof width === 'number') return width;
  return width === '100%' ? windowWidth : DEFAULT_WIDTH;
}
