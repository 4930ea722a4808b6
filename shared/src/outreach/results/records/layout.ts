const EMAIL_RECORDS_COMPACT_BREAKPOINT = 900;
const EMAIL_RECORDS_FILTER_STACK_BREAKPOINT = 640;
const EMAIL_RECORDS_SHORT_VIEWPORT_HEIGHT = 820;
const EMAIL_RECORDS_LIST_RATIO = 0.41;
const EMAIL_RECORDS_LIST_MIN_WIDTH = 360;
const EMAIL_RECORDS_LIST_MAX_WIDTH = 480;

interface Dimensions {
  isPhone: boolean;
  windowWidth: number;
  windowHeight: number;
  /** 0 until measured. */
  panelWidth: number;
}

export function resolveEmailRecordsLayout({ isPhone, windowWidth, windowHeight, panelWidth }: Dimensions) {
  const width = panelWidth > 0 ? panelWidth : windowWidth;
  const isBelow = (limit: number) => isPhone || (width > 0 && width < limit);
  const preferred = width > 0 ? Math.round(width * EMAIL_RECORDS_LIST_RATIO) : EMAIL_RECORDS_LIST_MAX_WIDTH;
  return {
    /** Shows either the list or the mail. */
    isCompact: isBelow(EMAIL_RECORDS_COMPACT_BREAKPOINT),
    /** The search field has a row of its own. */
    isNarrowToolbar: isBelow(EMAIL_RECORDS_FILTER_STACK_BREAKPOINT),
    /** Low window: leaves more space for the list, with the filters in a popover. */
    isShortViewport: !isPhone && windowHeight > 0 && windowHeight < EMAIL_RECORDS_SHORT_VIEWPORT_HEIGHT,
    listPaneWidth: Math.min(EMAIL_RECORDS_LIST_MAX_WIDTH, Math.max(EMAIL_RECORDS_LIST_MIN_WIDTH, preferred)),
  };
}
export type EmailRecordsLayout = ReturnType<typeof resolveEmailRecordsLayout>;
