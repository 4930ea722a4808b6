import { parseRecipients } from './recipients';
import type { AgentSchedule } from './schedule';

/** In the order in which errors are reported. */
const MESSAGES = {
  noChannel: '请至少配置一种推送方式（App 通知、邮件或企微）',
  email: '请填写收件邮箱',
  wecom: '请填写企微 Webhook 地址',
};
type ScheduleError = keyof typeof MESSAGES;

export interface ScheduleValidation {
  isValid: boolean;
  fieldErrors: Partial<Record<ScheduleError, true>>;
  /** The message for the first error. */
  message: string | null;
}

/** An enabled schedule needs at least one complete notification channel. */
export function validateSchedule(
  { enabled, notification }: AgentSchedule,
  { appPushEnabled = false }: { appPushEnabled?: boolean } = {},
): ScheduleValidation {
  const { notify_email_enabled: byMail, notify_wecom_enabled: byWecom } = notification;
  const isFailed: Record<ScheduleError, boolean> = {
    noChannel: !byMail && !byWecom && !appPushEnabled,
    email: byMail && !parseRecipients(notification.notify_email).length,
    wecom: byWecom && !notification.notify_wecom_webhook_url?.trim(),
  };
  const errors = enabled ? (Object.keys(MESSAGES) as ScheduleError[]).filter((key) => isFailed[key]) : [];
  const [first] = errors;
  return {
    isValid: !first,
    fieldErrors: Object.fromEntries(errors.map((key) => [key, true])),
    message: first ? MESSAGES[first] : null,
  };
}
