const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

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
