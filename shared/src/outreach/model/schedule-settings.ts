import { SILENT_NOTIFICATION, type AgentSchedule, type RunNotification } from '@/agents/model/schedule';
import { mergeOutreachPromptSlots } from './default-form';
import type { OutreachForm, OutreachScheduleSettings } from './form';
import { DEFAULT_TIMEZONE } from './timezones';
import { buildOutreachScheduleCron } from './work-hours';

/** Disables mail and WeCom notifications that have no address. */
function sanitizeOutreachNotification(notification: RunNotification): RunNotification {
  const notify_email = notification.notify_email?.trim() || null;
  const notify_wecom_webhook_url = notification.notify_wecom_webhook_url?.trim() || null;
  return {
    ...notification,
    notify_email,
    notify_email_enabled: notification.notify_email_enabled && !!notify_email,
    notify_wecom_webhook_url,
    notify_wecom_enabled: notification.notify_wecom_enabled && !!notify_wecom_webhook_url,
  };
}

export const buildDefaultOutreachScheduleSettings = (): OutreachScheduleSettings => ({
  notification: SILENT_NOTIFICATION,
});

export const agentScheduleToOutreachSettings = ({
  notification,
}: AgentSchedule): OutreachScheduleSettings => ({
  notification: sanitizeOutreachNotification({ ...SILENT_NOTIFICATION, ...notification }),
});

/** The schedule update for a form. The cron time is the start of the working hours. */
export function buildOutreachScheduleUpdate(
  form: Pick<OutreachForm, 'prompt_slots'>,
  { notification: edited }: OutreachScheduleSettings,
): AgentSchedule {
  const { schedule } = mergeOutreachPromptSlots(form.prompt_slots);
  const notification = sanitizeOutreachNotification(edited);
  return {
    schedule_cron: buildOutreachScheduleCron(schedule.work_hours, schedule.workdays),
    timezone: schedule.timezone.trim() || DEFAULT_TIMEZONE,
    enabled: schedule.enabled,
    notify_on_complete: notification.notify_email_enabled || notification.notify_wecom_enabled,
    notification,
  };
}
