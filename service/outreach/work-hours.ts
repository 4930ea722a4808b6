import type { AgentRecord } from '../agents/records';
import { DAY, MINUTE } from '../core';
import { formatIn } from './mails/local-time';

interface Hours {
  timezone?: string;
  workdays?: number[];
  work_hours?: string;
}
const QUARTER = 15 * MINUTE;

const scheduleOf = (agent: AgentRecord) => (agent.prompt_slots['schedule'] ?? {}) as Hours;
export const timezoneOf = (agent: AgentRecord): string => scheduleOf(agent).timezone || 'Asia/Shanghai';
const workdaysOf = (agent: AgentRecord): number[] => {
  const { workdays = [] } = scheduleOf(agent);
  return workdays.length ? workdays : [1, 2, 3, 4, 5];
};

/** The workday before today ("2025-03-07"); summaries treat it and the days off since then as "yesterday". */
export function lastWorkday(agent: AgentRecord, today: string): string {
  const days = Array.from({ length: 7 }, (_, back) => new Date(Date.parse(today) - (back + 1) * DAY));
  const last = days.find((day) => workdaysOf(agent).includes(day.getUTCDay())) ?? days[0]!;
  return last.toISOString().slice(0, 10);
}

/**
 * The earliest time, in steps of a quarter of an hour, at which the assistant works. Equal start and end times mean the whole day.
 * The weekday is that of the time itself, also after midnight in a night shift, as the client shows it.
 */
export function nextWorkTime(agent: AgentRecord, time: number): number {
  const hours = scheduleOf(agent).work_hours?.match(/\d+/g)?.map(Number) ?? [];
  const [from = 9, fromMinute = 0, to = 17, toMinute = 0] = hours;
  const [start, end] = [from * 60 + fromMinute, to * 60 + toMinute];
  const workdays = workdaysOf(agent);
  // Formatted once, because that is slow.
  const local = Date.parse(`${formatIn(timezoneOf(agent), time).replace(' ', 'T')}Z`);
  // Without `Date`, as each plan looks at hundreds of times.
  const isWorkTime = (at: number) => {
    const minutes = (at % DAY) / MINUTE;
    // The first day of 1970 was a Thursday.
    const weekday = (Math.floor(at / DAY) + 4) % 7;
    const isInHours = start < end ? minutes >= start && minutes < end : minutes >= start || minutes < end;
    return isInHours && workdays.includes(weekday);
  };
  let wait = 0;
  while (wait < 8 * DAY && !isWorkTime(local + wait)) wait += QUARTER;
  return time + wait;
}
