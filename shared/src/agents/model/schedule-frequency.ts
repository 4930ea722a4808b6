import { twoDigits } from '@/platform/time/digits';
import {
  agentScheduleDraftToCron,
  cronToAgentScheduleDraft,
  DEFAULT_SCHEDULE_DAY_OF_MONTH,
  DEFAULT_SCHEDULE_TIME,
  DEFAULT_SCHEDULE_WEEKDAYS,
  type AgentScheduleDraft,
} from './cron';
import type { AgentScheduleUpdate } from './schedule';

type HasCron = Pick<AgentScheduleUpdate, 'schedule_cron'>;

/** Expands weekday ranges and writes Sunday as 0. Other clients save schedules like "1-5" or "7". */
const normalizeCronWeekdays = (cron: string): string =>
  cron.replace(/\S+\s*$/, (days) =>
    days
      .replace(/\b([0-7])-([0-7])\b/g, (_, from: string, to: string) =>
        '01234567'
          .slice(Number(from), Number(to) + 1)
          .split('')
          .join(','),
      )
      .replace(/\b7\b/g, '0'),
  );

/** Reads a schedule for the form. An invalid one is shown as daily at 09:00. */
export function getScheduleFrequencyFields({ schedule_cron }: HasCron): AgentScheduleDraft {
  try {
    return cronToAgentScheduleDraft(normalizeCronWeekdays(schedule_cron));
  } catch {
    return {
      frequency: 'daily',
      time: DEFAULT_SCHEDULE_TIME,
      weekdays: [...DEFAULT_SCHEDULE_WEEKDAYS],
      dayOfMonth: DEFAULT_SCHEDULE_DAY_OF_MONTH,
    };
  }
}

export const mergeScheduleFrequencyFields = <Form extends HasCron>(
  form: Form,
  change: Partial<AgentScheduleDraft>,
): Form => ({
  ...form,
  schedule_cron: agentScheduleDraftToCron({ ...getScheduleFrequencyFields(form), ...change }),
});

/** "13:05" as "01:05 下午". */
export function formatTimeDisplay(time: string): string {
  const [hourText = '', minute = '00'] = time.split(':');
  if (!/^\s*\d+\s*$/.test(hourText)) return time;
  const hour = Number(hourText);
  return `${twoDigits(hour % 12 || 12)}:${twoDigits(minute)} ${hour < 12 ? '上午' : '下午'}`;
}
