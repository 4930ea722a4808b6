import type { OutreachAssistant } from './assistant';
import { DEFAULT_TIMEZONE } from './timezones';
import { parseWorkHoursRange } from './work-hours';
import { DEFAULT_WORKDAYS } from './workdays';
import { getZonedParts } from './zoned-time';

/** Paused: by the user. Resting: not paused, but outside the working hours. */
export type OutreachAssistantWorkState = 'working' | 'resting' | 'paused';

type Scheduled = Pick<OutreachAssistant, 'prompt_slots'>;

export const OUTREACH_WORK_SWITCH_COPY = {
  resume: {
    title: '恢复工作',
    description: '将恢复每日补池，并按原计划继续已暂停的触达任务。确认恢复？',
    confirm: '确认恢复',
  },
  pause: {
    title: '暂停工作',
    description: '将停止每日补池，并暂停进行中的触达任务（保留原计划）。确认暂停？',
    confirm: '确认暂停',
  },
} as const;

/** False while paused by the user. Does not read `schedule_enabled`, which may reflect only the cron schedule. */
export const resolveOutreachScheduleEnabled = (agent: Scheduled): boolean =>
  agent.prompt_slots?.schedule?.enabled ?? true;

/** Whether a moment is within the working hours, in the assistant's own time zone. Ignores whether it is paused. */
export function resolveOutreachWorkStatus(
  slots: Scheduled['prompt_slots'],
  moment: Date = new Date(),
): 'working' | 'resting' {
  const { work_hours, timezone, workdays } = slots?.schedule ?? {};
  const hours = parseWorkHoursRange(work_hours);
  const local = getZonedParts(moment, timezone?.trim() || DEFAULT_TIMEZONE);
  if (!hours || !local) return 'resting';
  if (!(workdays?.length ? workdays : DEFAULT_WORKDAYS).includes(local.weekday)) return 'resting';
  const isAfterStart = local.minutes >= hours.startMin;
  const isBeforeEnd = local.minutes < hours.endMin;
  // After midnight, the new weekday must be a workday too. Equal times mean the whole day.
  const isOvernight = hours.endMin <= hours.startMin;
  return (isOvernight ? isAfterStart || isBeforeEnd : isAfterStart && isBeforeEnd) ? 'working' : 'resting';
}

export const resolveOutreachAssistantWorkState = (
  agent: Scheduled,
  moment: Date = new Date(),
): OutreachAssistantWorkState =>
  resolveOutreachScheduleEnabled(agent) ? resolveOutreachWorkStatus(agent.prompt_slots, moment) : 'paused';

/** The work state of an assistant that does not work; null while it does. */
export type OutreachAssistantIdleReason = Exclude<OutreachAssistantWorkState, 'working'> | null;
export function resolveOutreachAssistantIdleReason(
  agent: Scheduled,
  moment: Date = new Date(),
): OutreachAssistantIdleReason {
  const state = resolveOutreachAssistantWorkState(agent, moment);
  return state === 'working' ? null : state;
}

const LABELS: Record<OutreachAssistantWorkState, string> = {
  working: '工作中',
  resting: '休息中',
  paused: '已暂停',
};
export const formatOutreachAssistantWorkStateLabel = (state: OutreachAssistantWorkState): string =>
  LABELS[state];
