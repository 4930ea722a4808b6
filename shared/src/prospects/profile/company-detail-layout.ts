/** Width of the column "维度" in analysis lists; "关键情报详情" takes the rest. */
export const AI_ANALYSIS_LIST_COL_DIM = 143;

/** Whether the id is an existing conversation's, not the placeholder of a new one. */
export function isValidSelectedChatId(id: number | string | null | undefined): boolean {
  if (id === null || id === undefined) return false;
  if (typeof id === 'number') return Number.isFinite(id) && id > 0;
  return !['', 'new', '-1', '0'].includes(id.trim());
}
