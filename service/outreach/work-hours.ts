import type { AgentRecord } from '../agents/records';
import { DAY, HOUR } from '../core/clock';

interface Hours {
  timezone?: string;
  workdays?: number[];
  work_hours?: string;
}
const DAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
const formats = new Map<string, Intl.DateTimeFormat>();

function formatOf(timeZone: string): Intl.DateTimeFormat {
  const existing = formats.get(timeZone);
  if (existing) return existing;
  const format = new Intl.DateTimeFormat('en-US', {
    timeZone,
    weekday: 'short',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  });
  formats.set(timeZone, format);
  return format;
}

const scheduleOf = (agent: AgentRecord) => (agent.prompt_slots['schedule'] ?? {}) as Hours;
export const timezoneOf = (agent: AgentRecord): string => scheduleOf(agent).timezone || 'Asia/Shanghai';

/** The workday before today ("2025-03-07"); summaries treat it and the days off since then as "yesterday". */
export function lastWorkday(agent: AgentRecord, today: string): string {
  const { workdays } = scheduleOf(agent);
  const days = Array.from({ length: 7 }, (_, back) => new Date(Date.parse(today) - (back + 1) * DAY));
  const last = days.find((day) => !workdays?.length || workdays.includes(day.getUTCDay())) ?? days[0];
  return (last as Date).toISOString().slice(0, 10);
}

/**
 * Whether the assistant works at this time. Equal start and end times mean the whole day; a night shift
 * belongs to the day on which it begins.
 */
export function isWorkTime(agent: AgentRecord, time: number): boolean {
  const { workdays = [1, 2, 3, 4, 5], work_hours = '' } = scheduleOf(agent);
  const [from = 9, fromMinute = 0, to = 17, toMinute = 0] = work_hours.match(/\d+/g)?.map(Number) ?? [];
  const parts = Object.fromEntries(
    formatOf(timezoneOf(agent))
      .formatToParts(time)
      .map(({ type, value }) => [type, value]),
  );
  const today = DAYS.indexOf(parts['weekday'] ?? '');
  const minutes = Number(parts['hour']) * 60 + Number(parts['minute']);
  const [start, end] = [from * 60 + fromMinute, to * 60 + toMinute];
  if (start < end) return workdays.includes(today) && minutes >= start && minutes < end;
  return minutes >= start ? workdays.includes(today) : minutes < end && workdays.includes((today + 6) % 7);
}

/** The earliest time, in steps of a quarter of an hour, at which the assistant works. */
export function nextWorkTime(agent: AgentRecord, time: number): number {
  for (let at = time; at < time + 8 * DAY; at += HOUR / 4) if (isWorkTime(agent, at)) return at;
  return time;
}
