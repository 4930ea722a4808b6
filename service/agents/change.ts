import { HttpError, merge, recordOrEmpty, type Call, type World } from '../core';
import { applyAutomationMode } from '../outreach/pool/actions';
import { isAutomatic } from '../outreach/pool/write-plan';
import { poolTierOf } from '../outreach/pool-tier';
import { newAgent, type AgentRecord } from './records';
import { agents } from './seed';

/** Adds an agent with its own id and times, whatever the record has. */
export function addAgent(world: World, record: Partial<AgentRecord> & { user_id: string }): AgentRecord {
  const fresh = newAgent(world.nextId('agent'), record.user_id, world.time());
  const { id, created_at, updated_at } = fresh;
  const agent = { ...fresh, ...record, id, created_at, updated_at };
  world.get(agents).push(agent);
  return agent;
}

const capacityOf = (slots: unknown) =>
  Number(recordOrEmpty(recordOrEmpty(slots)['schedule'])['pool_capacity']);
/** Limits the customers in progress to what the membership allows. A higher value saved under an earlier membership may stay. */
function checkCapacity(call: Call, agent: AgentRecord): void {
  const [current, requested] = [agent.prompt_slots, call.body['prompt_slots']].map(capacityOf);
  const { limit, label } = poolTierOf(call);
  if (current && requested && requested !== current && requested > limit)
    throw new HttpError(400, `最大同时触达数不能超过当前会员等级（${label}）上限 ${limit} 家`);
}

/** Applies the fields of the request; fields owned by the service are ignored. */
export function changeAgent(call: Call, agent: AgentRecord): AgentRecord {
  const { body } = call;
  checkCapacity(call, agent);
  if ('name' in body) {
    agent.name = call.text('name');
    if (!agent.name) throw new HttpError(400, '请填写名称');
  }
  if ('description' in body) agent.description = call.text('description');
  if ('avatar_url' in body) agent.avatar_url = call.text('avatar_url') || null;
  const changes = recordOrEmpty(body['prompt_slots']);
  const wasAutomatic = isAutomatic(agent);
  agent.prompt_slots = merge(agent.prompt_slots, changes);
  if (isAutomatic(agent) !== wasAutomatic) applyAutomationMode(call.world, agent);
  const { enabled } = recordOrEmpty(changes['schedule']);
  if (typeof enabled === 'boolean') agent.schedule_enabled = enabled;
  agent.updated_at = call.world.time();
  return agent;
}

/** Copies are switched off, so that they do not write to customers before the user has reviewed them. */
export const copyOf = (world: World, agent: AgentRecord, user_id: string): AgentRecord =>
  addAgent(world, {
    ...structuredClone(agent),
    user_id,
    name: `${agent.name} 副本`,
    schedule_enabled: false,
    schedule_chat_id: null,
  });
