import { readUtc } from '@/platform/time';
import { DEFAULT_TIMEZONE } from './timezones';
import { getZonedParts } from './zoned-time';

type Time = Parameters<typeof readUtc>[0];

/** Formats a time in a time zone as "03-07 09:05"; null if the device does not know the zone. */
function formatApproveClock(time: Time, zone = DEFAULT_TIMEZONE): string | null {
  const moment = readUtc(time);
  const parts = moment && getZonedParts(moment, zone);
  return parts && `${parts.date} ${parts.time}`;
}

const poolTimeZoneSuffix = (timezone: string | null | undefined): string =>
  (timezone?.trim() || DEFAULT_TIMEZONE) === DEFAULT_TIMEZONE ? '（北京时间）' : '（当地时间）';

/** Formats a time in the plan's own zone, with the zone's name: "03-07 09:05（北京时间）". */
export function formatPlanClock(time: Time, timezone: string | null | undefined): string | null {
  const clock = formatApproveClock(time, timezone?.trim() || DEFAULT_TIMEZONE);
  return clock && clock + poolTimeZoneSuffix(timezone);
}
