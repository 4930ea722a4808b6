import { readUtc } from '@/platform/time';
import { clockTime, monthAndDay } from '@/platform/time/digits';

type Time = string | null | undefined;

/** "03-07 09:05", in the device's time zone. */
export function formatPoolClock(time: Time): string | null {
  const date = readUtc(time);
  return date && `${monthAndDay(date)} ${clockTime(date)}`;
}

export const isFuture = (time: Time, now = new Date()): boolean =>
  (readUtc(time)?.getTime() ?? Number.NEGATIVE_INFINITY) > now.getTime();
export const isSameLocalCalendarDay = (a: Date, b: Date): boolean => a.toDateString() === b.toDateString();

function withClock(prefix: string, time: Time): string | null {
  const clock = formatPoolClock(time);
  return clock && `${prefix} ${clock}`;
}
export const resolveEnrolledLabel = (time: Time): string | null => withClock('入池于', time);
export const resolvePlanUpdatedLabel = (time: Time): string | null => withClock('计划更新于', time);
export const resolvePausedLabel = (time: Time): string | null => withClock('暂停于', time);
export const resolveReviewCreatedLabel = (time: Time): string | null => withClock('发起于', time);
