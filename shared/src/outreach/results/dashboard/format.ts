import type { OutreachDashboardKpi } from '../../model/dashboard';

export function formatPercent(part: number | null | undefined, decimals = 1): string {
  const percent = (part ?? NaN) * 100;
  return `${(Number.isFinite(percent) ? percent : 0).toFixed(decimals)}%`;
}

const formatSigned = (sign: number, text: string) => `${sign > 0 ? '+' : '-'}${text}`;

/** Formats the change since the previous period. */
export function formatDashboardV2Delta(
  kind: OutreachDashboardKpi['delta_kind'],
  value: number,
  previous: number,
): string {
  const change = value - previous;
  if (kind === 'rate') {
    const points = change * 100;
    return Math.abs(points) < 0.05 ? '持平' : formatSigned(points, `${Math.abs(points).toFixed(1)}pp`);
  }
  if (kind === 'count') return change === 0 ? '持平' : formatSigned(change, String(Math.abs(change)));
  if (previous <= 0) return value > 0 ? '新增' : '持平';
  const ratio = change / previous;
  if (Math.abs(ratio) < 0.0005) return '持平';
  const percent = Math.abs(ratio) * 100;
  return formatSigned(ratio, `${percent.toFixed(percent >= 10 ? 0 : 1)}%`);
}
/** Selects the colour for a formatted change. */
export const deltaTone = (text: string): 'up' | 'down' | 'flat' => {
  if (text.startsWith('+') || text === '新增') return 'up';
  return text.startsWith('-') ? 'down' : 'flat';
};

type Days = number | null | undefined;
export const daysText = (days: Days): string => (typeof days === 'number' ? `${days.toFixed(1)} 天` : '—');
/** Empty if the change is unknown. */
export function dayDelta(days: Days): string {
  if (typeof days !== 'number') return '';
  if (Math.abs(days) < 0.05) return '较上期 持平';
  return `较上期 ${days > 0 ? '+' : ''}${days.toFixed(1)} 天`;
}
