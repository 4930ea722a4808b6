/** Column "维度" of the analysis lists; "关键情报详情" takes the rest. */
export const AI_ANALYSIS_LIST_COL_DIM = 143;
/** From this width, and while the width is still unknown, the overview has two columns. */
export const COMPANY_OVERVIEW_TWO_COLUMN_MIN_WIDTH = 576;
export const MOBILE_BOTTOM_TOOLBAR_HEIGHT = 56;

/** Whether a selected conversation is a real one and not the place for a new one. */
export function isValidSelectedChatId(id: number | string | null | undefined): boolean {
  if (id === null || id === undefined) return false;
  if (typeof id === 'number') return Number.isFinite(id) && id > 0;
  return !['', 'new', '-1', '0'].includes(id.trim());
}
