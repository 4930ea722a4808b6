/** A stretch of time by its name; "custom" carries its first and last day. */
export interface PeriodValue {
  period: string;
  start: string;
  end: string;
}
/** A preset comes alone. */
export type PeriodChange = Pick<PeriodValue, 'period'> & Partial<PeriodValue>;
export type PeriodOptions = readonly { value: string; label: string }[];

/** @param all what no limit is called */
export const periodOptions = (all: string): PeriodOptions => [
  { value: 'all', label: all },
  { value: 'today', label: '今天' },
  { value: 'yesterday', label: '昨天' },
  { value: 'last_7_days', label: '近 7 天' },
  { value: 'this_week', label: '本周' },
  { value: 'this_month', label: '本月' },
  { value: 'custom', label: '自定义时间段' },
];
export const EMAIL_RECORD_PERIOD_OPTIONS = periodOptions('全部时间');
