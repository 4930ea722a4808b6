import { parseEmailRecipients } from './recipients';
import type { AgentScheduleUpdate } from './schedule';

/** In the order in which errors are reported. */
const SCHEDULE_VALIDATION_MESSAGES = {
  noChannel: '请至少配置一种推送方式（App 通知、邮件或企微）',
  email: '请填写收件邮箱',
  wecom: '请填写企微 Webhook 地址',
};
type ScheduleError = keyof typeof SCHEDULE_VALIDATION_MESSAGES;

export interface ScheduleFormValidation {
  isValid: boolean;
  fieldErrors: Partial<Record<ScheduleError, true>>;
  /** The message for the first error; null if there is none. */
  message: string | null;
}

/** An enabled schedule needs at least one notification channel, and an address for each one that is switched on. */
export function validateScheduleForm(
  { enabled, notification }: AgentScheduleUpdate,
  { appPushEnabled = false }: { appPushEnabled?: boolean } = {},
): ScheduleFormValidation {
  const { notify_email_enabled: byMail, notify_wecom_enabled: byWecom } = notification;
  const isFailed: Record<ScheduleError, boolean> = {
    noChannel: !byMail && !byWecom && !appPushEnabled,
    email: byMail && !parseEmailRecipients(notification.notify_email).length,
    wecom: byWecom && !notification.notify_wecom_webhook_url?.trim(),
  };
  const errors = enabled
    ? (Object.keys(SCHEDULE_VALIDATION_MESSAGES) as ScheduleError[]).filter((key) => isFailed[key])
    : [];
  const [first] = errors;
  return {
    isValid: !first,
    fieldErrors: Object.fromEntries(errors.map((key) => [key, true])),
    message: first ? SCHEDULE_VALIDATION_MESSAGES[first] : null,
  };
}
