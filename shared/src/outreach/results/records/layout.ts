export const EMAIL_RECORDS_COMPACT_BREAKPOINT = 900;
export const EMAIL_RECORDS_FILTER_STACK_BREAKPOINT = 640;
export const EMAIL_RECORDS_SHORT_VIEWPORT_HEIGHT = 820;
const EMAIL_RECORDS_LIST_RATIO = 0.41;
const EMAIL_RECORDS_LIST_MIN_WIDTH = 360;
const EMAIL_RECORDS_LIST_MAX_WIDTH = 480;

interface Room {
  isPhone: boolean;
  windowWidth: number;
  windowHeight: number;
  /** Of the panel; 0 until it is known. */
  panelWidth: number;
}

export function resolveEmailRecordsLayout({ isPhone, windowWidth, windowHeight, panelWidth }: Room) {
  const width = panelWidth > 0 ? panelWidth : windowWidth;
  const isBelow = (limit: number) => isPhone || (width > 0 && width < limit);
  const wanted = width > 0 ? Math.round(width * EMAIL_RECORDS_LIST_RATIO) : EMAIL_RECORDS_LIST_MAX_WIDTH;
  return {
    /** List or mail, not both. */
    isCompact: isBelow(EMAIL_RECORDS_COMPACT_BREAKPOINT),
    isNarrowToolbar: isBelow(EMAIL_RECORDS_FILTER_STACK_BREAKPOINT),
    /** One line above the list, and all filters behind one button. */
    isShortViewport: !isPhone && windowHeight > 0 && windowHeight < EMAIL_RECORDS_SHORT_VIEWPORT_HEIGHT,
    isPhoneCompact: isPhone,
    listPaneWidth: Math.min(EMAIL_RECORDS_LIST_MAX_WIDTH, Math.max(EMAIL_RECORDS_LIST_MIN_WIDTH, wanted)),
  };
}
export type EmailRecordsLayout = ReturnType<typeof resolveEmailRecordsLayout>;
