import type { AgentRecord } from '../../agents/records';
import { agents } from '../../agents/seed';
import { part, type World } from '../../core/world';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import type { PoolMember } from '../records';
import { seedMembers } from './stories';

export const members = part('outreach-members', seedMembers);
/** Whether anybody has asked for a pool yet: until then none need be filled. */
export const hasMembers = (world: World): boolean => members.name in world.data.parts;

/** The companies that an assistant follows now, also those that it only proposes. */
export const poolOf = (world: World, agent_id: number): PoolMember[] =>
  world.get(members).filter((member) => member.agent_id === agent_id && !member.left);

/** The latest stay of a company with an assistant, also after its end. */
export const memberOf = (world: World, agent_id: number, company: number): PoolMember | undefined =>
  world
    .get(members)
    .findLast((member) => member.agent_id === agent_id && member.company_basic_id === company);

export const agentOfMember = (world: World, { agent_id }: PoolMember): AgentRecord | undefined =>
  world.get(agents).find(({ id }) => id === agent_id);

export function companyOfMember(world: World, member: PoolMember): ProspectCompany | undefined {
  const owner = agentOfMember(world, member)?.user_id ?? '';
  return companiesOf(world, owner).find(({ id }) => id === member.company_basic_id);
}

/** Begins a company's stay. It stays in its group all the while. */
export function join(world: World, agent: AgentRecord, company: ProspectCompany): PoolMember {
  // The seeds go by what companies say: they come before any change.
  const all = world.get(members);
  Object.assign(company, { outreach_agent_id: agent.id, outreach_return: null });
  const member: PoolMember = {
    id: world.nextId('outreach-mission'),
    agent_id: agent.id,
    company_basic_id: company.id,
    enrolled_at: world.time(),
    started_at: null,
    paused_at: null,
    left: null,
    plan: null,
    told_until: world.time(),
    is_concluded: false,
  };
  all.push(member);
  return member;
}

/** Ends it: what was still to be sent is not sent, and the company is free for other pools. */
export function leave(world: World, member: PoolMember, as: 'awaiting_human' | 'exited' | 'connected'): void {
  const time = world.time();
  member.left = { at: time, as };
  for (const step of member.plan?.steps ?? [])
    if (step.status === 'PENDING' || step.status === 'AWAITING_APPROVAL') step.status = 'CANCELLED';
  const company = companyOfMember(world, member);
  if (company?.outreach_agent_id !== member.agent_id) return;
  Object.assign(company, { outreach_agent_id: null, status: as === 'exited' ? null : as, updated_at: time });
}

/** For an assistant that is deleted. */
export function removePool(world: World, agent_id: number): void {
  for (const member of poolOf(world, agent_id)) leave(world, member, 'exited');
}
