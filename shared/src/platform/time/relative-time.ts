import { clockTime } from './digits';
import { readUtc } from './normalize-utc';

const DAY_MS = 86_400_000;
const midnight = (date: Date): number =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();

/** Formats a time relative to today: "今天 09:05", "昨天 …", "3 天前", then the date. */
export function formatRelativeTime(text: string | null | undefined, now = new Date()): string {
  const date = readUtc(text);
  if (!date) return '—';
  // Rounded, because days have 23 or 25 hours when daylight saving time changes.
  const days = Math.round((midnight(now) - midnight(date)) / DAY_MS);
  if (days <= 0) return `今天 ${clockTime(date)}`;
  if (days === 1) return `昨天 ${clockTime(date)}`;
  return days < 7 ? `${days} 天前` : `${date.getMonth() + 1}月${date.getDate()}日`;
}
