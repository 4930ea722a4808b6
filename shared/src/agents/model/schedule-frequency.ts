import { twoDigits } from '@/platform/time/digits';

/** When automatic runs take place, as the form shows it. */
export interface ScheduleFrequency {
  frequency: 'daily' | 'weekly';
  /** "09:00" */
  time: string;
  /** 1 is Monday, 7 is Sunday. Selected when the frequency becomes weekly. */
  weekdays: readonly number[];
}

const SUNDAY = 7;
const DEFAULT: ScheduleFrequency = { frequency: 'daily', time: '09:00', weekdays: [1] };

/** Parses the weekdays of a cron text, such as "1-3,5". Sunday is 0 or 7. */
function parseWeekdays(field: string): number[] {
  const days = field.split(',').flatMap((piece) => {
    const [first = '', last = first] = piece.split('-');
    return [0, 1, 2, 3, 4, 5, 6, SUNDAY].filter((day) => day >= Number(first) && day <= Number(last));
  });
  return [...new Set(days.map((day) => day || SUNDAY))].toSorted((a, b) => a - b);
}

/** Reads a cron text. A monthly schedule is shown as a daily one, and what the form cannot show as the default. */
export function readFrequency(cron: string): ScheduleFrequency {
  const [, minute, hour, day, weekdayField = ''] =
    /^\s*([0-5]?\d)\s+([01]?\d|2[0-3])\s+(\*|\d+)\s+\*\s+(\*|[0-7](?:[,-][0-7])*)\s*$/.exec(cron) ?? [];
  if (minute === undefined || hour === undefined) return DEFAULT;
  const daily = { ...DEFAULT, time: `${twoDigits(hour)}:${twoDigits(minute)}` };
  if (weekdayField === '*') return daily;
  return day === '*' ? { ...daily, frequency: 'weekly', weekdays: parseWeekdays(weekdayField) } : DEFAULT;
}

/** Changes the frequency of a cron text. */
export function changeFrequency(cron: string, change: Partial<ScheduleFrequency>): string {
  const { frequency, time, weekdays } = { ...readFrequency(cron), ...change };
  const [hour, minute] = time.split(':').map(Number);
  const days = frequency === 'daily' ? '*' : weekdays.map((day) => day % SUNDAY).join(',');
  return `${minute} ${hour} * * ${days}`;
}

/** "13:05" as "01:05 下午". */
export function formatTimeDisplay(time: string): string {
  const [hourText = '', minute = '00'] = time.split(':');
  if (!/^\s*\d+\s*$/.test(hourText)) return time;
  const hour = Number(hourText);
  return `${twoDigits(hour % 12 || 12)}:${twoDigits(minute)} ${hour < 12 ? '上午' : '下午'}`;
}
