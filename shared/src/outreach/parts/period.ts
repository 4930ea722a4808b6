/** A stretch of time by its name; "custom" carries its first and last day. */
export interface PeriodValue {
  period: string;
  start: string;
  end: string;
}
/** A preset comes alone. */
export type PeriodChange = Pick<PeriodValue, 'period'> & Partial<PeriodValue>;
export type PeriodOptions = readonly { value: string; label: string }[];

/** Those of the sent mails; the dashboard has its own. */
export const EMAIL_RECORD_PERIOD_OPTIONS: PeriodOptions = [
  { value: 'all', label: '全部时间' },
  { value: 'today', label: '今天' },
  { value: 'yesterday', label: '昨天' },
  { value: 'last_7_days', label: '近 7 天' },
  { value: 'this_week', label: '本周' },
  { value: 'this_month', label: '本月' },
  { value: 'custom', label: '自定义时间段' },
];
