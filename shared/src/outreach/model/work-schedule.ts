/** Whether a moment is within an assistant's working hours, in its own time zone. */
export type OutreachWorkStatus = 'working' | 'resting';

interface OutreachSchedule {
  enabled?: boolean | null;
  work_hours?: string | null;
  timezone?: string | null;
  workdays?: readonly number[] | null;
}
export interface SchedulePromptSlots {
  schedule?: OutreachSchedule | null;
}

export const DEFAULT_TIMEZONE = 'Asia/Shanghai';
const DEFAULT_WORKDAYS = [1, 2, 3, 4, 5];
const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

/** Parses "9:00 - 18:00" into minutes since midnight; null if invalid. */
export function parseWorkHoursRange(
  text: string | null | undefined,
): { startMin: number; endMin: number } | null {
  const parts = /^(\d{1,2}):(\d{2})\s*-\s*(\d{1,2}):(\d{2})$/
    .exec(text?.trim() ?? '')
    ?.slice(1)
    .map(Number);
  if (!parts) return null;
  const [fromHour = 0, fromMinute = 0, toHour = 0, toMinute = 0] = parts;
  if (fromHour > 23 || toHour > 23 || fromMinute > 59 || toMinute > 59) return null;
  return { startMin: fromHour * 60 + fromMinute, endMin: toHour * 60 + toMinute };
}

/** Cached: creating a formatter takes as long as using it a hundred times. */
const formatters = new Map<string, Intl.DateTimeFormat>();
function getFormatter(timeZone: string): Intl.DateTimeFormat {
  const cached = formatters.get(timeZone);
  if (cached) return cached;
  const formatter = new Intl.DateTimeFormat('en-US', {
    timeZone,
    weekday: 'short',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  });
  formatters.set(timeZone, formatter);
  return formatter;
}

interface ZonedParts {
  /** Sunday is 0. */
  weekday: number;
  /** Minutes since midnight. */
  minutes: number;
  /** "03-07". */
  date: string;
  /** "09:05". */
  time: string;
}
/** Local date and time in a zone; null if the zone or the date is invalid. */
export function getZonedParts(moment: Date, timeZone: string): ZonedParts | null {
  try {
    const parts = Object.fromEntries(
      getFormatter(timeZone)
        .formatToParts(moment)
        .map(({ type, value }) => [type, value]),
    );
    const { weekday = '', month, day, hour, minute } = parts;
    return {
      weekday: WEEKDAYS.indexOf(weekday),
      minutes: Number(hour) * 60 + Number(minute),
      date: `${month}-${day}`,
      time: `${hour}:${minute}`,
    };
  } catch {
    return null;
  }
}

export function resolveOutreachWorkStatus(
  slots: SchedulePromptSlots,
  moment: Date = new Date(),
): OutreachWorkStatus {
  const { work_hours, timezone, workdays } = slots.schedule ?? {};
  const hours = parseWorkHoursRange(work_hours);
  const local = getZonedParts(moment, timezone?.trim() || DEFAULT_TIMEZONE);
  if (!hours || !local) return 'resting';
  if (!(workdays?.length ? workdays : DEFAULT_WORKDAYS).includes(local.weekday)) return 'resting';
  const { startMin, endMin } = hours;
  const { minutes } = local;
  // Equal start and end mean the whole day.
  const atWork =
    startMin < endMin ? minutes >= startMin && minutes < endMin : minutes >= startMin || minutes < endMin;
  return atWork ? 'working' : 'resting';
}
