/** Monday to Friday; 0 is Sunday. */
export const DEFAULT_WORKDAYS = [1, 2, 3, 4, 5];

/** All weekdays with short labels: "一". */
export const OUTREACH_WEEKDAY_CHIP_ORDER = ['一', '二', '三', '四', '五', '六', '日'].map((label, index) => ({
  value: (index + 1) % 7,
  label,
}));
/** The same days with full labels: "周一". */
export const WORKDAY_OPTIONS = OUTREACH_WEEKDAY_CHIP_ORDER.map(({ value, label }) => ({
  value,
  label: `周${label}`,
}));

/** "周一至周五", "每天" or "周三、周日". */
export function formatWorkdaysSummary(days: readonly number[]): string {
  const workdays = WORKDAY_OPTIONS.filter(({ value }) => days.includes(value));
  if (workdays.length === 7) return '每天';
  if (workdays.map(({ value }) => value).join() === DEFAULT_WORKDAYS.join()) return '周一至周五';
  return workdays.map(({ label }) => label).join('、') || '工作日';
}
