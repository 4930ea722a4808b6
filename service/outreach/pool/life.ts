import { SECOND } from '../../core/clock';
import { settleWithJobs } from '../../core/jobs';
import type { World } from '../../core/world';
import type { PoolMember } from '../records';
import { agentOfMember, companyOfMember, hasMembers, members } from './members';
import { digestOf, writeSteps } from './write-plan';

/** A plan exists after six seconds, its mails are written after ten. */
const PLANNED_AFTER = 6 * SECOND;
const WRITTEN_AFTER = 10 * SECOND;

function plan(world: World, member: PoolMember): void {
  const began = Date.parse(member.started_at ?? '');
  const spent = world.clock.now() - began;
  if (!(spent >= PLANNED_AFTER) || member.plan?.steps.length) return;
  const created_at = new Date(began + PLANNED_AFTER).toISOString();
  member.plan ??= { kind: 'step', steps: [], daily_digest: {}, created_at, updated_at: created_at };
  const [agent, company] = [agentOfMember(world, member), companyOfMember(world, member)];
  if (spent < WRITTEN_AFTER || !agent || !company) return;
  const steps = writeSteps(member, agent, company, began + WRITTEN_AFTER);
  const updated_at = new Date(began + WRITTEN_AFTER).toISOString();
  Object.assign(member.plan, { steps, daily_digest: digestOf(steps), updated_at });
}

/** Brings every pool up to the clock. */
settleWithJobs((world) => {
  if (!hasMembers(world)) return;
  for (const member of world.get(members)) if (member.started_at && !member.left) plan(world, member);
});
