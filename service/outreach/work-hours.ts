import type { AgentRecord } from '../agents/records';
import { DAY, MINUTE } from '../core';
import { formatIn } from './mails/local-time';

interface Hours {
  timezone?: string;
  workdays?: number[];
  work_hours?: string;
}
const QUARTER = 15 * MINUTE;

interface LocalTime {
  weekday: number;
  minutes: number;
}
/** Times already computed, because formatting is slow. All offsets to UTC are whole quarters of an hour. */
const quarters = new Map<string, LocalTime>();

/** The weekday and the minute of the day in a time zone. */
function localTime(timeZone: string, time: number): LocalTime {
  const start = time - (time % QUARTER);
  const key = `${timeZone} ${start}`;
  let local = quarters.get(key);
  if (!local) {
    const [day = '', clock = ''] = formatIn(timeZone, start).split(' ');
    const [hours = 0, minutes = 0] = clock.split(':').map(Number);
    local = { weekday: new Date(day).getUTCDay(), minutes: hours * 60 + minutes };
    quarters.set(key, local);
  }
  return { ...local, minutes: local.minutes + Math.floor((time - start) / MINUTE) };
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
 * Returns a function that tells whether the assistant works at a time. Equal start and end times mean the
 * whole day. The weekday is that of the time itself, also after midnight in a night shift, as the client shows it.
 */
function workTimesOf(agent: AgentRecord): (time: number) => boolean {
  const { workdays, work_hours = '' } = scheduleOf(agent);
  const days = workdays?.length ? workdays : [1, 2, 3, 4, 5];
  const [from = 9, fromMinute = 0, to = 17, toMinute = 0] = work_hours.match(/\d+/g)?.map(Number) ?? [];
  const [start, end] = [from * 60 + fromMinute, to * 60 + toMinute];
  const zone = timezoneOf(agent);
  return (time) => {
    const { weekday, minutes } = localTime(zone, time);
    if (!days.includes(weekday)) return false;
    return start < end ? minutes >= start && minutes < end : minutes >= start || minutes < end;
  };
}

export const isWorkTime = (agent: AgentRecord, time: number): boolean => workTimesOf(agent)(time);

/** The earliest time, in steps of a quarter of an hour, at which the assistant works. */
export function nextWorkTime(agent: AgentRecord, time: number): number {
  const isWorking = workTimesOf(agent);
  for (let at = time; at < time + 8 * DAY; at += QUARTER) if (isWorking(at)) return at;
  return time;
}
