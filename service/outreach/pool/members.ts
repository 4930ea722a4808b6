import type { AgentRecord } from '../../agents/records';
import { agents } from '../../agents/seed';
import { defineData, type World } from '../../core';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { newMember, type PoolMember } from '../records';
import { createSampleMembers } from './sample-members';

export const members = defineData('outreach-members', createSampleMembers);
/** Whether the pools have been created; until then there is nothing to update. */
export const hasPools = (world: World): boolean => world.has(members);

/** The current members of an assistant's pool, including proposed companies. */
export const poolOf = (world: World, agent_id: number): PoolMember[] =>
  world.get(members).filter((member) => member.agent_id === agent_id && !member.left);

/** The latest membership of a company with this assistant, also after it left the pool. */
export const findMember = (world: World, agent_id: number, company: number): PoolMember | undefined =>
  world
    .get(members)
    .findLast((member) => member.agent_id === agent_id && member.company_basic_id === company);

export const agentOfMember = (world: World, { agent_id }: PoolMember): AgentRecord | undefined =>
  world.byId(agents, agent_id);

export function companyOfMember(world: World, member: PoolMember): ProspectCompany | undefined {
  const owner = agentOfMember(world, member)?.user_id ?? '';
  return companiesOf(world, owner).find(({ id }) => id === member.company_basic_id);
}

/** Adds a company to a pool. The company keeps its group. */
export function addToPool(world: World, agent: AgentRecord, company: ProspectCompany): PoolMember {
  // The seed reads `outreach_agent_id`, so it must run before the first change.
  const all = world.get(members);
  Object.assign(company, { outreach_agent_id: agent.id, outreach_return: null });
  const member = newMember(world.nextId('outreach-mission'), agent.id, company.id, world.time());
  all.push(member);
  return member;
}

/** Removes a company from its pool and cancels all open mails; other pools can then add it. */
export function removeFromPool(world: World, member: PoolMember, status: 'awaiting_human' | 'exited'): void {
  const time = world.time();
  member.left = { at: time, as: status };
  for (const step of member.plan?.steps ?? [])
    if (step.status === 'PENDING' || step.status === 'AWAITING_APPROVAL') step.status = 'CANCELLED';
  const company = companyOfMember(world, member);
  if (company?.outreach_agent_id !== member.agent_id) return;
  Object.assign(company, {
    outreach_agent_id: null,
    status: status === 'exited' ? null : status,
    updated_at: time,
  });
}

/** Removes all members when an assistant is deleted. */
export function removePool(world: World, agent_id: number): void {
  for (const member of poolOf(world, agent_id)) removeFromPool(world, member, 'exited');
}
