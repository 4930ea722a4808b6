/** "page": fills a page or a dialog; "sidebar": in a panel, with smaller margins. */
export type ReaderVariant = 'page' | 'sidebar';
/** "full": a list beside the text; "rail": a narrow row of bars over its edge. */
type ContentsMode = 'hidden' | 'full' | 'rail';

/** Below these widths the rail replaces the list. */
const FILE_REPORT_TOC_HIDE_BELOW = 700;
const FILE_REPORT_TOC_SIDEBAR_HIDE_BELOW = 650;

export function resolveFileReportTocMode(
  width: number,
  variant: ReaderVariant = 'page',
  headingCount = 1,
): ContentsMode {
  if (headingCount <= 0) return 'hidden';
  const minWidthForList =
    variant === 'sidebar' ? FILE_REPORT_TOC_SIDEBAR_HIDE_BELOW : FILE_REPORT_TOC_HIDE_BELOW;
  return width >= minWidthForList ? 'full' : 'rail';
}

/** All in px. */
export interface TocLayout {
  /** Left and right together. */
  horizontalPadding: number;
  columnGap: number;
  /** Minimum width of the text. */
  bodyMinWidth: number;
  minWidth: number;
  maxWidth: number;
  defaultWidth: number;
}
export const PAGE_TOC_CLAMP: TocLayout = {
  horizontalPadding: 32,
  columnGap: 16,
  bodyMinWidth: 320,
  minWidth: 176,
  maxWidth: 480,
  defaultWidth: 208,
};
export const SIDEBAR_TOC_CLAMP: TocLayout = {
  horizontalPadding: 24,
  columnGap: 12,
  bodyMinWidth: 240,
  minWidth: 136,
  maxWidth: 240,
  defaultWidth: 152,
};

/** Range of widths for the table of contents in a reader of this width. */
export function tocWidthLimits(readerWidth: number, layout: TocLayout): { min: number; max: number } {
  const { horizontalPadding, columnGap, bodyMinWidth, minWidth, maxWidth } = layout;
  const room = readerWidth - horizontalPadding - columnGap - bodyMinWidth;
  return { min: minWidth, max: Math.max(minWidth, Math.min(maxWidth, room)) };
}

export function clampTocWidth(requestedWidth: number, readerWidth: number, layout: TocLayout): number {
  const { min, max } = tocWidthLimits(readerWidth, layout);
  return Math.round(Math.max(min, Math.min(max, requestedWidth)));
}
