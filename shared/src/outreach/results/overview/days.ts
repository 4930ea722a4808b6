import type { OutreachOverviewAction } from './data';

export interface OverviewDay {
  /** Stable across reloads, also when days are added. */
  key: string;
  date: string | null;
  label: string;
  title: string;
  isPast: boolean;
  isToday: boolean;
  status: string;
  statusLabel: string;
  actions: OutreachOverviewAction[];
}

/** Groups actions by day, in the order of their first action. */
export function groupByDay(allActions: readonly OutreachOverviewAction[]): OverviewDay[] {
  const groups = new Map<string, OutreachOverviewAction[]>();
  for (const action of allActions) {
    const date = action.day_date?.trim() ?? '';
    groups.set(date, [...(groups.get(date) ?? []), action]);
  }
  return [...groups].map(([date, actions], index) => {
    const [first] = actions;
    return {
      key: date || 'undated',
      date: date || null,
      label: `第${first?.day_number ?? index + 1}天`,
      title: actions.map(({ day_title }) => day_title?.trim()).find(Boolean) ?? '',
      isPast: first?.is_past === true,
      isToday: first?.is_today === true,
      status: first?.day_status ?? '',
      statusLabel: first?.day_status_label?.trim() ?? '',
      actions,
    };
  });
}

/** A request to expand the days with paused or bounced mails; a new nonce repeats it. */
export interface ExpandTarget {
  state: 'paused' | 'bounced';
  nonce: number;
}
const STATES_TO_EXPAND = { paused: ['paused'], bounced: ['bounced', 'failed'] };

export const findDaysToExpand = (days: readonly OverviewDay[], { state }: ExpandTarget): OverviewDay[] =>
  days.filter(({ actions }) =>
    actions.some((action) => STATES_TO_EXPAND[state].includes(action.state ?? '')),
  );
