import type { Call } from '../core/call';
import type { Routes } from '../core/router';
import { defineData } from '../core/world';
import { agentOf, ownAgentOf } from './visible';
import { merge, recordOrEmpty } from './merge';
import type { AgentRecord } from './records';

/** Notification settings for completed runs, as the client saved them. */
export const notifications = defineData(
  'agent-notifications',
  (): Record<number, Record<string, unknown>> => ({
    7: { notify_email_enabled: true, notify_email: 'lin@lanche.example' },
    8: { notify_wecom_enabled: true, notify_wecom_webhook_url: 'https://wecom.example/robot/8' },
  }),
);

const NO_NOTIFICATIONS = {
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

function toBody(call: Call, agent: AgentRecord = agentOf(call)) {
  const notification = { ...NO_NOTIFICATIONS, ...call.world.get(notifications)[agent.id] };
  return {
    data: {
      schedule_cron: agent.schedule_cron,
      timezone: recordOrEmpty(agent.prompt_slots['schedule'])['timezone'] || 'Asia/Shanghai',
      enabled: agent.schedule_enabled,
      // Like the client, counts only these two channels.
      notify_on_complete: notification.notify_email_enabled || notification.notify_wecom_enabled,
      notification,
    },
  };
}

/** Applies the fields of the request. The switch and the schedule are stored in the agent itself. */
function updateSchedule(call: Call) {
  const agent = ownAgentOf(call);
  const { schedule_cron, notification } = call.body;
  if (typeof schedule_cron === 'string') agent.schedule_cron = schedule_cron;
  if ('enabled' in call.body) agent.schedule_enabled = call.flag('enabled');
  if (notification) {
    const all = call.world.get(notifications);
    all[agent.id] = merge(all[agent.id] ?? {}, recordOrEmpty(notification));
  }
  agent.updated_at = call.world.time();
  return toBody(call, agent);
}

export function scheduleRoutes(on: Routes): void {
  on.get('/agents/:id/schedule', (call) => toBody(call));
  on.put('/agents/:id/schedule', updateSchedule);
  on.patch('/agents/:id/schedule', updateSchedule);
}
