/** Width of the column "维度" in analysis lists; "关键情报详情" takes the rest. */
export const AI_ANALYSIS_LIST_COL_DIM = 143;
/** From this width the overview has two columns, also while the width is unknown. */
export const COMPANY_OVERVIEW_TWO_COLUMN_MIN_WIDTH = 576;
export const MOBILE_BOTTOM_TOOLBAR_HEIGHT = 56;

/** Whether the id is an existing conversation's, not the placeholder of a new one. */
export function isValidSelectedChatId(id: number | string | null | undefined): boolean {
  if (id === null || id === undefined) return false;
  if (typeof id === 'number') return Number.isFinite(id) && id > 0;
  return !['', 'new', '-1', '0'].includes(id.trim());
}
