import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import {
  countProjectedEnabledSchedules,
  getCurrentTierLabel,
  SCHEDULE_LIMIT_BY_TIER,
} from '@/agents/model/tier-limits';
import { resolveMemberType } from '@/credit/member-type';
import { defineData, HttpError, merge, recordOrEmpty, routes, type Call } from '../core';
import { membershipOf } from '../credit/membership';
import { agentOf, ownAgentOf } from './visible';
import type { AgentRecord } from './records';
import { agents } from './seed';

/** Notification settings for completed runs, as the client saved them. */
export const notifications = defineData(
  'agent-notifications',
  (): Record<number, Record<string, unknown>> => ({
    7: { notify_email_enabled: true, notify_email: 'lin@lanche.example' },
    8: { notify_wecom_enabled: true, notify_wecom_webhook_url: 'https://wecom.example/robot/8' },
  }),
);

function toBody(call: Call, agent: AgentRecord = agentOf(call)) {
  const notification = { ...SILENT_NOTIFICATION, ...call.world.get(notifications)[agent.id] };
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

/** Limits the audiences with automatic runs to what the membership allows. Those turned on under an earlier membership stay on. */
function checkLimit({ world, me }: Call, { id }: AgentRecord): void {
  const tier = resolveMemberType(membershipOf(world, me));
  const limit = SCHEDULE_LIMIT_BY_TIER[tier];
  const audiences = world.ownedBy(agents, me).filter(({ agent_type }) => agent_type === 'acquisition');
  if (countProjectedEnabledSchedules(audiences, id) > limit)
    throw new HttpError(400, `自动运行已达上限：${getCurrentTierLabel(tier)}最多可开启 ${limit} 个`);
}

/** Applies the fields of the request. The switch and the schedule are stored in the agent itself. */
function updateSchedule(call: Call) {
  const agent = ownAgentOf(call);
  const isTurnedOn = call.flag('enabled') && !agent.schedule_enabled;
  if (isTurnedOn && agent.agent_type === 'acquisition') checkLimit(call, agent);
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

export default routes((on) => {
  on.get('/agents/:id/schedule', (call) => toBody(call));
  on.put('/agents/:id/schedule', updateSchedule);
  on.patch('/agents/:id/schedule', updateSchedule);
});
