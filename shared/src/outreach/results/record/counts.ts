const whole = (count: number | null | undefined) => Math.max(0, Math.floor(count || 0));

export const formatUnreadReplyHint = (count: number): string => `${whole(count)} 条未读回复`;

/** How many unread replies lie outside of what the filter shows; none as long as it shows any itself. */
export const resolveHiddenUnreadReplyCount = (shown: number, all: number): number =>
  whole(shown) === 0 ? whole(all) : 0;

/** "50%" and "12.3%" for a part between 0 and 1. */
export function formatRate(part: number | null | undefined): string {
  const percent = (part ?? NaN) * 100;
  if (!Number.isFinite(percent)) return '0%';
  return `${Number.isInteger(percent) ? percent : (Math.round(percent * 10) / 10).toFixed(1)}%`;
}
