import { twoDigits } from '@/platform/time/digits';
import {
  agentScheduleDraftToCron,
  cronToAgentScheduleDraft,
  DEFAULT_SCHEDULE_DAY_OF_MONTH,
  DEFAULT_SCHEDULE_TIME,
  DEFAULT_SCHEDULE_WEEKDAYS,
} from './cron';
import type { AcquisitionAgent } from './record';
import { SILENT_NOTIFICATION, type AgentSchedule, type AgentScheduleUpdate } from './schedule';

/** Shared; copy before changing. */
export const EMPTY_SCHEDULE_FORM: AgentScheduleUpdate = {
  schedule_cron: '0 9 * * *',
  timezone: 'Asia/Shanghai',
  enabled: false,
  notify_on_complete: false,
  notification: SILENT_NOTIFICATION,
};

/** The parts of a schedule that the form can edit. */
export interface ScheduleFrequencyFields {
  frequency: 'daily' | 'weekly';
  time: string;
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
    return frequency === 'monthly' ? { frequency: 'daily', time, weekdays } : { frequency, time, weekdays };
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

export const ensureScheduleCronDefault = <Form extends HasCron>(form: Form): Form =>
  form.schedule_cron?.trim() ? form : { ...form, schedule_cron: EMPTY_SCHEDULE_FORM.schedule_cron };

/** "13:05" as "01:05 下午". */
export function formatTimeDisplay(time: string): string {
  const [hourText = '', minute = '00'] = time.split(':');
  if (!/^\s*\d+\s*$/.test(hourText)) return time;
  const hour = Number(hourText);
  const hour12 = hour % 12 || 12;
  return `${twoDigits(hour12)}:${twoDigits(minute)} ${hour < 12 ? '上午' : '下午'}`;
}

/** Builds the complete request that saves a loaded schedule. Missing notification fields are off. */
export function agentScheduleToUpdateRequest(schedule: AgentSchedule): AgentScheduleUpdate {
  const { timezone, enabled, notify_on_complete, notification } = schedule;
  const savedFields = Object.entries(notification ?? {}).filter(
    ([field, value]) => field in SILENT_NOTIFICATION && value !== null && value !== undefined,
  );
  return {
    schedule_cron: schedule.schedule_cron?.trim() || EMPTY_SCHEDULE_FORM.schedule_cron,
    timezone,
    enabled,
    notify_on_complete,
    notification: { ...SILENT_NOTIFICATION, ...Object.fromEntries(savedFields) },
  };
}

/** Notices about finished runs are on if mail or WeCom is on. */
export const syncNotifyOnComplete = (form: AgentScheduleUpdate): AgentScheduleUpdate => ({
  ...form,
  notify_on_complete: form.notification.notify_email_enabled || form.notification.notify_wecom_enabled,
});

/** Parses the saved text, which joins addresses by ",". */
export const parseEmailRecipients = (text: string | null | undefined): string[] => [
  ...new Set(
    (text ?? '')
      .split(',')
      .map((address) => address.trim())
      .filter(Boolean),
  ),
];
/** Parses typed or pasted recipients such as "Vera Li <vera@x.cn>; jo@x.cn". */
export const parsePastedRecipients = (text: string): string[] =>
  parseEmailRecipients(
    text.replaceAll(/(?:"[^"]*"|[^",;<>])*<([^<>]+@[^<>]+)>/g, ',$1').replaceAll(/[\s;]+/g, ','),
  );
export const serializeRecipients = (addresses: readonly string[]): string => addresses.join(',');

/** Trims the recipients and removes duplicates. */
export function normalizeScheduleNotifyEmail(form: AgentScheduleUpdate): AgentScheduleUpdate {
  const { notify_email } = form.notification;
  const normalized = notify_email === null ? null : serializeRecipients(parseEmailRecipients(notify_email));
  return normalized === notify_email
    ? form
    : { ...form, notification: { ...form.notification, notify_email: normalized } };
}

/** Copies the saved schedule into the agent's record, which repeats these fields. */
export const syncAgentScheduleFields = (
  agent: AcquisitionAgent,
  { enabled, schedule_cron }: AgentSchedule,
): AcquisitionAgent => ({ ...agent, schedule_enabled: enabled, schedule_cron });

export interface ScheduleFormValidation {
  isValid: boolean;
  fieldErrors: { noChannel?: true; email?: true; wecom?: true };
  /** The message for the first error. */
  message: string | null;
}
const SCHEDULE_VALIDATION_MESSAGES = {
  noChannel: '请至少配置一种推送方式（App 通知、邮件或企微）',
  email: '请填写收件邮箱',
  wecom: '请填写企微 Webhook 地址',
} as const;

/** An enabled schedule needs at least one complete notification channel. */
export function validateScheduleForm(
  { enabled, notification }: AgentScheduleUpdate,
  { appPushEnabled = false }: { appPushEnabled?: boolean } = {},
): ScheduleFormValidation {
  const { notify_email_enabled: byMail, notify_wecom_enabled: byWecom } = notification;
  const failed = {
    noChannel: !byMail && !byWecom && !appPushEnabled,
    email: byMail && !parseEmailRecipients(notification.notify_email).length,
    wecom: byWecom && !notification.notify_wecom_webhook_url?.trim(),
  };
  const keys = enabled ? (['noChannel', 'email', 'wecom'] as const).filter((key) => failed[key]) : [];
  const [first] = keys;
  return {
    isValid: !first,
    fieldErrors: Object.fromEntries(keys.map((key) => [key, true])),
    message: first ? SCHEDULE_VALIDATION_MESSAGES[first] : null,
  };
}
