import { readUtc } from '@/platform/time';

/** Formats dates as "2026-12-21". */
const createDateFormat = (timeZone?: string) =>
  new Intl.DateTimeFormat('en-CA', { timeZone, dateStyle: 'short' });

/** Cached because creating a format costs as much as a hundred calls, and a board formats thousands of dates. */
const dateFormats = new Map<string, Intl.DateTimeFormat>();
function dateFormatOf(timeZone: string): Intl.DateTimeFormat {
  const cached = dateFormats.get(timeZone);
  if (cached) return cached;
  let format: Intl.DateTimeFormat;
  try {
    format = createDateFormat(timeZone || undefined);
  } catch {
    // The browser does not know the zone.
    format = createDateFormat();
  }
  dateFormats.set(timeZone, format);
  return format;
}

/** "2026-12-21" in the given time zone, or in the device's if the zone is missing or unknown. */
export function localDateKey(
  time: string | Date | null | undefined,
  timezone?: string | null,
): string | null {
  const date = readUtc(time);
  return date && dateFormatOf(timezone?.trim() ?? '').format(date);
}
