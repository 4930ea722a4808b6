import { readUtc } from '@/platform/time';

const HOUR = 3_600_000;

/** Formats the remaining time of an activity in whole hours; null if it is over. */
export function formatActivityDeadlineText(end: string | null, now = Date.now()): string | null {
  const remainingMs = (readUtc(end)?.getTime() ?? 0) - now;
  if (!(remainingMs > 0)) return null;
  const hours = Math.floor(remainingMs / HOUR);
  const days = Math.floor(hours / 24);
  return `距离活动结束还有${days ? `${days}天` : ''}${hours % 24}小时`;
}
