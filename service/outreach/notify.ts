import type { AgentRecord } from '../agents/records';
import type { World } from '../core';
import type { InboxMessage } from '../shell/records';
import { sendMessage } from '../shell/seed';

/** Sends the user a message about an assistant's results to the message centre. */
export const notify = (
  world: World,
  agent: AgentRecord,
  event_key: 'step_approval' | 'mail_reply' | 'pool_fill' | 'plan_failure',
  title: string,
  body: string,
  company = '',
): InboxMessage =>
  sendMessage(world, {
    user_id: agent.user_id,
    event_key,
    approval_state: event_key === 'step_approval' ? 'pending' : null,
    title,
    body,
    agent_id: agent.id,
    agent_avatar_url: agent.avatar_url,
    deep_link: `/outreach/detail?agentId=${agent.id}&tab=prospect_pool`,
    payload: company ? { company_name: company, company: { name: company } } : {},
  });
