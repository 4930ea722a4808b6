import { DAY, dayOf, HOUR, type Call } from '../../core';

const LABELS: Record<string, string> = {
  all: '全部时间',
  today: '今天',
  yesterday: '昨天',
  last_7_days: '近 7 天',
  this_week: '本周',
  this_month: '本月',
};
export interface Period {
  kind: string;
  selector_label: string;
  /** First and last day, inclusive; empty for all time. */
  start: string;
  end: string;
}

/** The period selected in the query. Weeks start on Monday. */
export function periodOf(call: Call): Period {
  const now = call.clock.now();
  const today = dayOf(now);
  const daysAgo = (days: number) => dayOf(now - days * DAY);
  const kind = call.query.get('period') || 'all';
  const [start, end] = [call.query.get('start') ?? '', call.query.get('end') ?? ''];
  if (kind === 'custom' && start && end) return { kind, start, end, selector_label: `${start} 至 ${end}` };
  const weekday = (new Date(now + 8 * HOUR).getUTCDay() + 6) % 7;
  const ranges: Record<string, [string, string]> = {
    today: [today, today],
    yesterday: [daysAgo(1), daysAgo(1)],
    last_7_days: [daysAgo(6), today],
    this_week: [daysAgo(weekday), today],
    this_month: [`${today.slice(0, 8)}01`, today],
  };
  const range = ranges[kind];
  if (!range) return { kind: 'all', start: '', end: '', selector_label: LABELS['all'] ?? '' };
  return { kind, start: range[0], end: range[1], selector_label: LABELS[kind] ?? '' };
}
export const isWithin = ({ start, end }: Period, time: string): boolean =>
  !start || (dayOf(time) >= start && dayOf(time) <= end);
