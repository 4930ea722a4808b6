import { mayManage } from '../account/seed';
import { HttpError } from '../core/responses';
import type { Call } from '../core/call';
import { findOr404 } from '../core/resource';
import { recordOf } from './merge';
import type { AgentRecord } from './records';
import { agents } from './seed';

/** The caller's own agents, and for an administrator those of the whole organisation. */
export const visible = (call: Call): AgentRecord[] =>
  call.world.get(agents).filter((agent) => mayManage(call.world, call.me, agent.user_id));

/** The agent that the path names, or another one. */
export const agentOf = (call: Call, id: number | string | undefined = call.params['id']): AgentRecord =>
  findOr404(visible(call), id, '智能体不存在');

/** The request changes nothing but whether the assistant works. */
function isWorkSwitch({ body }: Call): boolean {
  const slots = recordOf(body['prompt_slots']);
  const names = [body, slots, recordOf(slots['schedule'])].map((part) => Object.keys(part).join());
  return names.join() === 'prompt_slots,schedule,enabled';
}

/** Only its owner sets an agent up; an administrator looks at it, and has an outreach assistant pause or go on. */
export function ownAgentOf(call: Call): AgentRecord {
  const agent = agentOf(call);
  if (agent.agent_type === 'linkedin_outreach' && isWorkSwitch(call)) return agent;
  if (agent.user_id !== call.me) throw new HttpError(403, '只能修改自己的智能体');
  return agent;
}
