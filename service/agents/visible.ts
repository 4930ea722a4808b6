import { mayManage } from '../account/seed';
import { findOr404, HttpError, recordOrEmpty, type Call } from '../core';
import type { AgentRecord } from './records';
import { agents } from './seed';

/** The caller's own agents; for administrators, those of the whole organisation. */
export const visibleAgents = (call: Call): AgentRecord[] =>
  call.world.get(agents).filter((agent) => mayManage(call.world, call.me, agent.user_id));

/** Finds an agent by the id in the path or the given one. */
export const agentOf = (call: Call, id: number | string | undefined = call.params['id']): AgentRecord =>
  findOr404(visibleAgents(call), id, '智能体不存在');

/** Whether the request only switches an assistant on or off. */
function isOnlySwitch({ body }: Call): boolean {
  const slots = recordOrEmpty(body['prompt_slots']);
  const names = [body, slots, recordOrEmpty(slots['schedule'])].map((part) => Object.keys(part).join());
  return names.join() === 'prompt_slots,schedule,enabled';
}

/** Only owners can change agents. Administrators can view them and pause or resume outreach assistants. */
export function ownAgentOf(call: Call): AgentRecord {
  const agent = agentOf(call);
  if (agent.agent_type === 'linkedin_outreach' && isOnlySwitch(call)) return agent;
  if (agent.user_id !== call.me) throw new HttpError(403, '只能修改自己的智能体');
  return agent;
}
