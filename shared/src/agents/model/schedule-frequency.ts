import { twoDigits } from '@/platform/time/digits';
import {
  agentScheduleDraftToCron,
  cronToAgentScheduleDraft,
  DEFAULT_SCHEDULE_DAY_OF_MONTH,
  DEFAULT_SCHEDULE_TIME,
  DEFAULT_SCHEDULE_WEEKDAYS,
} from './cron';
import type { AgentScheduleUpdate } from './schedule';

/** When automatic runs take place, as the form shows it. */
export interface ScheduleFrequencyFields {
  frequency: 'daily' | 'weekly';
  /** "09:00" */
  time: string;
  /** 1 is Monday, 7 is Sunday. For daily runs, the days to select when the user changes to weekly. */
  weekdays: number[];
}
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

/** Reads a schedule for the form. A monthly one is shown as daily, an invalid one as daily at 09:00. */
export function getScheduleFrequencyFields({ schedule_cron }: HasCron): ScheduleFrequencyFields {
  try {
    const { frequency, time, weekdays } = cronToAgentScheduleDraft(normalizeCronWeekdays(schedule_cron));
    return { frequency: frequency === 'weekly' ? 'weekly' : 'daily', time, weekdays };
  } catch {
    return { frequency: 'daily', time: DEFAULT_SCHEDULE_TIME, weekdays: [...DEFAULT_SCHEDULE_WEEKDAYS] };
  }
}

export const mergeScheduleFrequencyFields = <Form extends HasCron>(
  form: Form,
  change: Partial<ScheduleFrequencyFields>,
): Form => ({
  ...form,
  schedule_cron: agentScheduleDraftToCron({
    ...getScheduleFrequencyFields(form),
    ...change,
    dayOfMonth: DEFAULT_SCHEDULE_DAY_OF_MONTH,
  }),
});

/** "13:05" as "01:05 下午". */
export function formatTimeDisplay(time: string): string {
  const [hourText = '', minute = '00'] = time.split(':');
  if (!/^\s*\d+\s*$/.test(hourText)) return time;
  const hour = Number(hourText);
  return `${twoDigits(hour % 12 || 12)}:${twoDigits(minute)} ${hour < 12 ? '上午' : '下午'}`;
}
