const toCount = (count: number | null | undefined) => Math.max(0, Math.floor(count || 0));

export const formatUnreadReplyHint = (count: number): string => `${toCount(count)} 条未读回复`;

/** The number of unread replies outside the filter; 0 if the filter shows unread replies itself. */
export const resolveHiddenUnreadReplyCount = (shown: number, all: number): number =>
  toCount(shown) === 0 ? toCount(all) : 0;

/** Formats a rate between 0 and 1 as "50%" or "12.3%". */
export function formatRate(part: number | null | undefined): string {
  const percent = (part ?? NaN) * 100;
  if (!Number.isFinite(percent)) return '0%';
  return `${Number.isInteger(percent) ? percent : (Math.round(percent * 10) / 10).toFixed(1)}%`;
}
