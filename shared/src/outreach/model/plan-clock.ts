import { readUtc } from '@/platform/time';
import { DEFAULT_TIMEZONE } from './timezones';
import { getZonedParts } from './zoned-time';

/** Formats a time in the plan's own zone: "03-07 09:05（北京时间）"; null if the time or the zone is invalid. */
export function formatPlanClock(
  time: Parameters<typeof readUtc>[0],
  timezone: string | null | undefined,
): string | null {
  const zone = timezone?.trim() || DEFAULT_TIMEZONE;
  const moment = readUtc(time);
  const parts = moment && getZonedParts(moment, zone);
  return parts && `${parts.date} ${parts.time}${zone === DEFAULT_TIMEZONE ? '（北京时间）' : '（当地时间）'}`;
}
