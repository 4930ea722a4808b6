import {
  resolveOutreachWorkStatus,
  type OutreachWorkStatus,
  type SchedulePromptSlots,
} from './work-schedule';

/** Paused: the user disabled the schedule. Resting: enabled, but outside the working hours. */
export type OutreachAssistantWorkState = 'working' | 'resting' | 'paused';
export type OutreachAssistantIdleReason = 'paused' | 'resting' | null;

interface ScheduledAgent {
  prompt_slots?: SchedulePromptSlots | null;
}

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
export const resolveOutreachScheduleEnabled = (agent: ScheduledAgent): boolean =>
  agent.prompt_slots?.schedule?.enabled ?? true;

function resolveOutreachAssistantIdleReasonFromWorkStatus(
  agent: ScheduledAgent,
  status: OutreachWorkStatus,
): OutreachAssistantIdleReason {
  if (!resolveOutreachScheduleEnabled(agent)) return 'paused';
  return status === 'resting' ? 'resting' : null;
}

export const resolveOutreachAssistantWorkStateFromStatus = (
  agent: ScheduledAgent,
  status: OutreachWorkStatus,
): OutreachAssistantWorkState => resolveOutreachAssistantIdleReasonFromWorkStatus(agent, status) ?? 'working';

export const resolveOutreachAssistantIdleReason = (
  agent: ScheduledAgent,
  moment: Date = new Date(),
): OutreachAssistantIdleReason =>
  resolveOutreachAssistantIdleReasonFromWorkStatus(
    agent,
    resolveOutreachWorkStatus(agent.prompt_slots ?? {}, moment),
  );

export const resolveOutreachAssistantWorkState = (
  agent: ScheduledAgent,
  moment: Date = new Date(),
): OutreachAssistantWorkState => resolveOutreachAssistantIdleReason(agent, moment) ?? 'working';

export function formatOutreachAssistantWorkStateLabel(state: OutreachAssistantWorkState): string {
  if (state === 'paused') return '已暂停';
  return state === 'resting' ? '休息中' : '工作中';
}
