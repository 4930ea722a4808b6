/** A period by its preset's name; "custom" uses `start` and `end`, its first and last day. */
export interface PeriodValue {
  period: string;
  start: string;
  end: string;
}
/** Presets have no `start` and `end`. */
export type PeriodChange = Pick<PeriodValue, 'period'> & Partial<PeriodValue>;
export type PeriodOptions = readonly { value: string; label: string }[];

/** @param all label for the unlimited period */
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
