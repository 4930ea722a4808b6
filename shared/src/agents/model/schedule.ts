import { parseEmailRecipients, serializeRecipients } from './recipients';
import type { AcquisitionAgent } from './record';

/** The channels to which the results of a run are sent. Webhooks and secrets must never be logged. */
export interface RunNotification {
  notify_email_enabled: boolean;
  /** Addresses joined by "," without blanks. */
  notify_email: string | null;
  notify_wecom_enabled: boolean;
  notify_wecom_webhook_url: string | null;
  notify_wecom_secret: string | null;
  notify_dingtalk_enabled: boolean;
  notify_dingtalk_webhook_url: string | null;
  notify_dingtalk_secret: string | null;
  notify_feishu_enabled: boolean;
  notify_feishu_webhook_url: string | null;
  notify_feishu_secret: string | null;
  notify_wechat_oa_enabled: boolean;
}

export const SILENT_NOTIFICATION: RunNotification = {
  notify_email_enabled: false,
  notify_email: null,
  notify_wecom_enabled: false,
  notify_wecom_webhook_url: null,
  notify_wecom_secret: null,
  notify_dingtalk_enabled: false,
  notify_dingtalk_webhook_url: null,
  notify_dingtalk_secret: null,
  notify_feishu_enabled: false,
  notify_feishu_webhook_url: null,
  notify_feishu_secret: null,
  notify_wechat_oa_enabled: false,
};

/** When an agent runs automatically, and who receives the results. */
export interface AgentSchedule {
  /** Five fields, in the schedule's time zone. */
  schedule_cron: string;
  timezone: string;
  enabled: boolean;
  notify_on_complete: boolean;
  notification: RunNotification;
}

/** The schedule as a form edits it and the service saves it. */
export type AgentScheduleUpdate = AgentSchedule;

export const EMPTY_SCHEDULE_FORM: AgentScheduleUpdate = {
  schedule_cron: '0 9 * * *',
  timezone: 'Asia/Shanghai',
  enabled: false,
  notify_on_complete: false,
  notification: SILENT_NOTIFICATION,
};

/** Fills in what a stored schedule lacks and removes unknown fields, so that a form can save it as a whole. */
export function agentScheduleToUpdateRequest(schedule: AgentSchedule): AgentScheduleUpdate {
  const { schedule_cron, timezone, enabled, notify_on_complete } = schedule;
  const stored = Object.entries(schedule.notification ?? {}).filter(
    ([field, value]) => field in SILENT_NOTIFICATION && value !== null && value !== undefined,
  );
  const notification: RunNotification = { ...SILENT_NOTIFICATION, ...Object.fromEntries(stored) };
  const { notify_email: recipients } = notification;
  return {
    schedule_cron: schedule_cron?.trim() || EMPTY_SCHEDULE_FORM.schedule_cron,
    timezone,
    enabled,
    notify_on_complete,
    notification: {
      ...notification,
      notify_email: recipients && serializeRecipients(parseEmailRecipients(recipients)),
    },
  };
}

/** The service's notice about a finished run depends only on mail and WeCom, not on the other channels. */
export const syncNotifyOnComplete = (form: AgentScheduleUpdate): AgentScheduleUpdate => ({
  ...form,
  notify_on_complete: form.notification.notify_email_enabled || form.notification.notify_wecom_enabled,
});

/** Copies the saved schedule into the agent's record, which repeats these fields. */
export const syncAgentScheduleFields = (
  agent: AcquisitionAgent,
  { enabled, schedule_cron }: AgentSchedule,
): AcquisitionAgent => ({ ...agent, schedule_enabled: enabled, schedule_cron });
