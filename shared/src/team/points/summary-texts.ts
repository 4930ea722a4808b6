import { formatNumber } from '../member-quota';

export const formatEstimatedAvailableDays = (days: number | null | undefined): string =>
  typeof days === 'number' && Number.isFinite(days) ? `~${formatNumber(days)} 天` : '--';

/** Formats "2025-03" as "3月"; returns invalid months as they are. */
export function formatAnalyticsMonthLabel(month: string): string {
  const number = Number(month.split('-')[1]);
  return Number.isInteger(number) && number >= 1 && number <= 12 ? `${number}月` : month;
}
