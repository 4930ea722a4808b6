import type { OutreachOverviewAction } from './data';

export interface OverviewDay {
  /** Stays the same when a reload brings another day. */
  key: string;
  date: string | null;
  label: string;
  title: string;
  isPast: boolean;
  isToday: boolean;
  status: string;
  statusLabel: string;
  rows: OutreachOverviewAction[];
}

/** The rows by their days, in the order in which they come. */
export function daysOf(steps: readonly OutreachOverviewAction[]): OverviewDay[] {
  const groups = new Map<string, OutreachOverviewAction[]>();
  for (const step of steps) {
    const date = step.day_date?.trim() ?? '';
    groups.set(date, [...(groups.get(date) ?? []), step]);
  }
  return [...groups].map(([date, rows], place) => {
    const [first] = rows;
    return {
      key: date || 'undated',
      date: date || null,
      label: `第${first?.day_number ?? place + 1}天`,
      title: rows.map(({ day_title }) => day_title?.trim()).find(Boolean) ?? '',
      isPast: first?.is_past === true,
      isToday: first?.is_today === true,
      status: first?.day_status ?? '',
      statusLabel: first?.day_status_label?.trim() ?? '',
      rows,
    };
  });
}

/** Asks for the days on which something stopped; another nonce asks again. */
export interface ExpandTarget {
  state: 'paused' | 'bounced';
  nonce: number;
}
const STOPPED = { paused: ['paused'], bounced: ['bounced', 'failed'] };

export const daysToOpen = (days: readonly OverviewDay[], { state }: ExpandTarget): OverviewDay[] =>
  days.filter(({ rows }) => rows.some((row) => STOPPED[state].includes(row.state ?? '')));
