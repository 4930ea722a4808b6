import { twoDigits } from '@/platform/time/digits';
import type { OutreachScheduleSlot } from './form';
import { formatOutreachTimezoneLabel } from './timezones';
import { DEFAULT_WORKDAYS } from './workdays';

const MINUTES_PER_DAY = 24 * 60;
const DEFAULT_HOURS = '09:00-17:00';

const formatClock = (minutes: number) => [Math.floor(minutes / 60), minutes % 60].map(twoDigits).join(':');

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

interface OutreachWorkHours {
  start: string;
  end: string;
  /** More than 0, at most 24. An end that is not after the start is on the next day. */
  durationHours: number;
}

/** Parses working hours to edit or save. They must not contain spaces, which `parseWorkHoursRange` accepts for display. */
export function parseOutreachWorkHours(text: string | null | undefined): OutreachWorkHours | null {
  const hours = /\s/.test(text?.trim() ?? '') ? null : parseWorkHoursRange(text);
  if (!hours) return null;
  const { startMin: start, endMin: end } = hours;
  return {
    start: formatClock(start),
    end: formatClock(end),
    durationHours: (end > start ? end - start : end - start + MINUTES_PER_DAY) / 60,
  };
}

export function buildOutreachWorkHours(start: string, durationHours: number): string {
  const [hour = Number.NaN, minute = 0] = start.split(':').map((part) => (part.trim() ? Number(part) : NaN));
  if (!Number.isInteger(hour) || !Number.isInteger(minute)) return DEFAULT_HOURS;
  const startMinutes = hour * 60 + minute;
  const endMinutes = (startMinutes + Math.round(durationHours * 60)) % MINUTES_PER_DAY;
  return `${formatClock(startMinutes)}-${formatClock(endMinutes)}`;
}

/** Formats days for cron, such as "1-3,5"; 0 is Sunday. */
function formatCronDays(weekdays: readonly number[]): string {
  const runs: number[][] = [];
  for (let day = 0; day <= 6; day += 1) {
    if (!weekdays.includes(day)) continue;
    const run = runs.at(-1);
    if (run?.at(-1) === day - 1) run.push(day);
    else runs.push([day]);
  }
  return runs.map((run) => (run.length > 1 ? `${run[0]}-${run.at(-1)}` : run[0])).join(',') || '1-5';
}

/** The cron time is the start of the working hours; their length is stored only in `work_hours`. */
export function buildOutreachScheduleCron(
  workHours: string | null | undefined,
  workdays: readonly number[] | null | undefined,
): string {
  const [hour, minute] = (parseOutreachWorkHours(workHours)?.start ?? '09:00').split(':').map(Number);
  return `${minute} ${hour} * * ${formatCronDays(workdays ?? DEFAULT_WORKDAYS)}`;
}

/** "09:00 - 18:00 UTC+8（北京/上海）"; null if the hours are invalid. */
export function formatOutreachWorkHoursDetail({
  work_hours,
  timezone,
}: Partial<Pick<OutreachScheduleSlot, 'work_hours' | 'timezone'>>): string | null {
  if (!work_hours || !parseWorkHoursRange(work_hours)) return null;
  const hours = work_hours.split('-').map((time) => time.trim());
  return `${hours.join(' - ')} ${formatOutreachTimezoneLabel(timezone)}`.trim();
}
