import { readUtc } from '@/platform/time';
import { DEFAULT_TIMEZONE } from './timezones';
import { getZonedParts } from './zoned-time';

/**
 * Formats a time in the plan's own zone: "03-07 09:05（北京时间）", or "（当地时间）" for all other zones. Null if the device does not
 * know the zone.
 */
export function formatPlanClock(
  time: Parameters<typeof readUtc>[0],
  timezone: string | null | undefined,
): string | null {
  const zone = timezone?.trim() || DEFAULT_TIMEZONE;
  const moment = readUtc(time);
  const local = moment && getZonedParts(moment, zone);
  const zoneName = zone === DEFAULT_TIMEZONE ? '（北京时间）' : '（当地时间）';
  return local && `${local.date} ${local.time}${zoneName}`;
}
