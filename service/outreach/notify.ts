import type { AgentRecord } from '../agents/records';
import type { World } from '../core/world';
import type { InboxMessage } from '../shell/records';
import { inbox } from '../shell/seed';

type Kind = 'step_approval' | 'mail_reply' | 'pool_fill' | 'plan_failure';

/** Sends the user a message about an assistant's results to the message centre. */
export function notify(
  world: World,
  agent: AgentRecord,
  event_key: Kind,
  title: string,
  text: string,
  company = '',
): InboxMessage {
  const message: InboxMessage = {
    id: world.nextId('inbox'),
    user_id: agent.user_id,
    category: 'outreach',
    event_key,
    approval_state: event_key === 'step_approval' ? 'pending' : null,
    is_read: false,
    notified: false,
    title,
    body: text,
    agent_id: agent.id,
    agent_avatar_url: agent.avatar_url,
    deep_link: `/outreach/detail?agentId=${agent.id}&tab=prospect_pool`,
    created_at: world.time(),
    payload: company ? { company_name: company, company: { name: company } } : {},
  };
  world.get(inbox).unshift(message);
  return message;
}
