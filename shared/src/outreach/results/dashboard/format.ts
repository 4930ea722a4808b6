import type { OutreachDashboardKpi } from '../../model/dashboard';

export function formatPercent(part: number | null | undefined, decimals = 1): string {
  const percent = (part ?? NaN) * 100;
  return `${(Number.isFinite(percent) ? percent : 0).toFixed(decimals)}%`;
}

/** "+2.0pp", or "持平" if the change rounds to zero. */
function formatChange(change: number, decimals: number, unit = ''): string {
  const amount = Math.abs(change).toFixed(decimals);
  return Number(amount) === 0 ? '持平' : `${change > 0 ? '+' : '-'}${amount}${unit}`;
}

/** Formats the change since the previous period: in percentage points, as a number, or else in percent. */
export function formatDashboardV2Delta(
  kind: OutreachDashboardKpi['delta_kind'],
  value: number,
  previous: number,
): string {
  const change = value - previous;
  if (kind === 'rate') return formatChange(change * 100, 1, 'pp');
  if (kind === 'count') return formatChange(change, 0);
  if (previous <= 0) return value > 0 ? '新增' : '持平';
  const percent = (change / previous) * 100;
  return formatChange(percent, Math.abs(percent) >= 10 ? 0 : 1, '%');
}
/** Selects the colour for a formatted change. */
export const deltaTone = (text: string): 'up' | 'down' | 'flat' => {
  if (text.startsWith('+') || text === '新增') return 'up';
  return text.startsWith('-') ? 'down' : 'flat';
};

type Days = number | null | undefined;
export const daysText = (days: Days): string => (typeof days === 'number' ? `${days.toFixed(1)} 天` : '—');
/** Empty if the change is unknown. */
export const dayDelta = (days: Days): string =>
  typeof days === 'number' ? `较上期 ${formatChange(days, 1, ' 天')}` : '';
