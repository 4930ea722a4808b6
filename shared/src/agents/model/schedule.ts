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

/** An agent's automatic runs. */
export interface AgentSchedule {
  /** Five fields, in the schedule's time zone. */
  schedule_cron: string;
  timezone: string;
  enabled: boolean;
  notify_on_complete: boolean;
  notification: RunNotification;
}
/** The schedule in a form. */
export type AgentScheduleUpdate = AgentSchedule;
