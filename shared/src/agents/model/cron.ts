import { twoDigits } from '@/platform/time/digits';

/** A schedule without cron syntax: a time of day, every day, on some weekdays, or on one day of the month. */
export interface AgentScheduleDraft {
  frequency: 'daily' | 'weekly' | 'monthly';
  /** "09:00" */
  time: string;
  /** 1 is Monday, 7 is Sunday. Unless runs are weekly, the days to select when the user changes to weekly. */
  weekdays: number[];
  dayOfMonth: number;
}

export const DEFAULT_SCHEDULE_WEEKDAYS: readonly number[] = [1];
export const DEFAULT_SCHEDULE_DAY_OF_MONTH = 1;
export const DEFAULT_SCHEDULE_TIME = '09:00';

const SUNDAY = 7;
export const WEEKDAY_SHORT_LABELS: Readonly<Record<number, string>> = {
  1: '一',
  2: '二',
  3: '三',
  4: '四',
  5: '五',
  6: '六',
  7: '日',
};
export const WEEKDAY_OPTIONS = Object.entries(WEEKDAY_SHORT_LABELS).map(([value, label]) => ({
  value: Number(value),
  label: `周${label}`,
}));

const MINUTE = { name: 'Minute', min: 0, max: 59 };
const HOUR = { name: 'Hour', min: 0, max: 23 };
const DAY_OF_MONTH = { name: 'Day of month', min: 1, max: 31 };
/** Sunday is 0 in cron, but 7 in the form. */
const CRON_WEEKDAY = { name: 'Cron day-of-week', min: 0, max: 6 };

function checkRange(value: number, { name, min, max }: typeof MINUTE): number {
  if (value < min || value > max) throw new Error(`${name} must be between ${min} and ${max}, got ${value}`);
  return value;
}
function parseNumber(text: string, field: string): number {
  if (!/^\d+$/.test(text)) throw new Error(`Unsupported cron ${field}: "${text}"`);
  return Number(text);
}
const uniqueSorted = (numbers: readonly number[]): number[] =>
  [...new Set(numbers)].toSorted((a, b) => a - b);

function parseTimeToHourMinute(time: string): { hour: number; minute: number } {
  const [, hour, minute] = /^(\d{1,2}):(\d{1,2})$/.exec(time.trim()) ?? [];
  if (hour === undefined || minute === undefined) throw new Error(`Invalid time format: "${time}"`);
  return { hour: checkRange(Number(hour), HOUR), minute: checkRange(Number(minute), MINUTE) };
}

function parseWeekdays(field: string): number[] {
  const pieces = field
    .split(',')
    .map((piece) => piece.trim())
    .filter(Boolean);
  if (!pieces.length) throw new Error('Cron day-of-week field cannot be empty');
  return uniqueSorted(
    pieces.map((piece) => checkRange(parseNumber(piece, 'day-of-week'), CRON_WEEKDAY) || SUNDAY),
  );
}

/** Parses a five-field cron text; throws for anything that a draft cannot represent. */
export function cronToAgentScheduleDraft(cron: string): AgentScheduleDraft {
  const fields = cron.trim().split(/\s+/).filter(Boolean);
  if (!fields.length) throw new Error('Cron expression cannot be empty');
  if (fields.length !== 5) throw new Error(`Cron expression must have 5 fields, got ${fields.length}`);
  const [minuteField, hourField, dom, month, dow] = fields as [string, string, string, string, string];
  if (month !== '*') throw new Error(`Monthly cron month field must be "*", got "${month}"`);
  const [minute, hour] = [parseNumber(minuteField, 'minute'), parseNumber(hourField, 'hour')];
  checkRange(minute, MINUTE);
  checkRange(hour, HOUR);
  const draft: AgentScheduleDraft = {
    frequency: 'daily',
    time: `${twoDigits(hour)}:${twoDigits(minute)}`,
    weekdays: [...DEFAULT_SCHEDULE_WEEKDAYS],
    dayOfMonth: DEFAULT_SCHEDULE_DAY_OF_MONTH,
  };
  if (dom === '*')
    return dow === '*' ? draft : { ...draft, frequency: 'weekly', weekdays: parseWeekdays(dow) };
  if (dow !== '*')
    throw new Error(
      `Unsupported cron pattern: dom="${dom}", dow="${dow}". Expected daily, weekly, or monthly schedule.`,
    );
  return {
    ...draft,
    frequency: 'monthly',
    dayOfMonth: checkRange(parseNumber(dom, 'day-of-month'), DAY_OF_MONTH),
  };
}

function formatWeekdays(weekdays: readonly number[]): string {
  if (!weekdays.length) throw new Error('At least one weekday is required for weekly schedule');
  for (const day of weekdays)
    if (day < 1 || day > SUNDAY)
      throw new Error(`Weekday must be between 1 (Monday) and 7 (Sunday), got ${day}`);
  return uniqueSorted(weekdays)
    .map((day) => day % SUNDAY)
    .join(',');
}

export function agentScheduleDraftToCron({
  frequency,
  time,
  weekdays,
  dayOfMonth,
}: AgentScheduleDraft): string {
  const { hour, minute } = parseTimeToHourMinute(time);
  switch (frequency) {
    case 'daily':
      return `${minute} ${hour} * * *`;
    case 'weekly':
      return `${minute} ${hour} * * ${formatWeekdays(weekdays)}`;
    case 'monthly':
      return `${minute} ${hour} ${checkRange(dayOfMonth, DAY_OF_MONTH)} * *`;
    default:
      throw new Error(`Unsupported schedule frequency: "${String(frequency)}"`);
  }
}
