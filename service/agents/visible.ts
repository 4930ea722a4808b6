import { mayManage } from '../account/seed';
import type { Call } from '../core/call';
import { found } from '../core/resource';
import type { AgentRecord } from './records';
import { agents } from './seed';

/** The caller's own agents, and for an administrator those of the whole organisation. */
export const visible = (call: Call): AgentRecord[] =>
  call.world.get(agents).filter((agent) => mayManage(call.world, call.me, agent.user_id));

/** The agent that the path names, or another one. */
export const agentOf = (call: Call, id: number | string | undefined = call.params['id']): AgentRecord =>
  found(visible(call), id, '智能体不存在');
