/** Monday to Friday; 0 is Sunday. */
export const DEFAULT_WORKDAYS = [1, 2, 3, 4, 5];

/** All weekdays, Monday first. */
export const WEEKDAY_OPTIONS = ['一', '二', '三', '四', '五', '六', '日'].map((shortLabel, index) => ({
  value: (index + 1) % 7,
  label: `周${shortLabel}`,
  shortLabel,
}));

/** "周一至周五", "每天" or "周三、周日". */
export function formatWorkdaysSummary(days: readonly number[]): string {
  const workdays = WEEKDAY_OPTIONS.filter(({ value }) => days.includes(value));
  if (workdays.length === 7) return '每天';
  if (workdays.map(({ value }) => value).join() === DEFAULT_WORKDAYS.join()) return '周一至周五';
  return workdays.map(({ label }) => label).join('、') || '工作日';
}
