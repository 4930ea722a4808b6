import { OUTREACH_WEEKDAY_CHIP_ORDER } from '../../model/timezones';

/** "周一至周五"; Sunday (0) comes last. */
export function formatWorkdaysSummary(days: readonly number[]): string {
  const chosen = OUTREACH_WEEKDAY_CHIP_ORDER.filter(({ value }) => days.includes(value));
  const values = chosen.map(({ value }) => value).join();
  if (chosen.length === 7) return '每天';
  if (values === '1,2,3,4,5') return '周一至周五';
  return chosen.map(({ label }) => `周${label}`).join('、') || '工作日';
}
