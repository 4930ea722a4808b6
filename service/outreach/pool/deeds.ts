import type { AgentRecord } from '../../agents/records';
import type { World } from '../../core/world';
import { seaGroups } from '../../prospects/seed';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { live } from './life';
import { companyOfMember, leave, poolOf } from './members';
import { mustBeReady } from './refusals';
import { settleReviews } from './reviews';
import { catchUp } from './sending';
import { isAwaiting, isOpen } from './status';
import { isAutomatic } from './write-plan';

/** What the user decides about a company of a pool, one by one or for many at once. */

export interface Approval {
  resume?: boolean;
  /** Not at the planned time. */
  now?: boolean;
}

export function pause(world: World, member: PoolMember): void {
  member.paused_at ??= world.time();
}
export function resume(member: PoolMember): void {
  member.paused_at = null;
}

export function approveStep(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  step: StoredStep,
  { resume: resumes, now }: Approval = {},
): void {
  if (resumes) resume(member);
  mustBeReady(world, agent, member);
  if (!isOpen(step)) return;
  catchUp(world, agent, member, step);
  Object.assign(step, { status: 'PENDING', is_approved: true, is_released: false });
  if (now) step.send_now_since ??= world.time();
}

/** Lets every mail go out that waits for approval; a whole plan is confirmed with it. At once goes the first to each person. */
export function approveAll(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  { now = false, ...how }: Approval = {},
): void {
  if (member.plan?.kind === 'plan') member.plan.kind = 'step';
  const written = new Set<string>();
  for (const step of member.plan?.steps.filter(isAwaiting) ?? []) {
    approveStep(world, agent, member, step, { ...how, now: now && !written.has(step.contact_id) });
    written.add(step.contact_id);
  }
}

/** Lets all go out that waits, and the follow-ups. */
function release(world: World, agent: AgentRecord, member: PoolMember, plan: StoredPlan): void {
  plan.kind = 'step';
  for (const step of plan.steps.filter((one) => isOpen(one) && !one.is_approved)) {
    catchUp(world, agent, member, step);
    Object.assign(step, { status: 'PENDING', is_approved: true, is_released: true });
  }
}
/** What only the automation has let go waits again: the next mail to each person for the user, the others for that one. */
function holdAgain({ steps }: StoredPlan): void {
  const open = steps.filter(isOpen);
  for (const step of open.filter(({ is_released }) => is_released)) {
    const isNext = open.find(({ contact_id }) => contact_id === step.contact_id) === step;
    const status = isNext ? 'AWAITING_APPROVAL' : 'PENDING';
    Object.assign(step, { status, is_approved: false, is_released: false, send_now_since: null });
  }
}
/** The assistant works by itself from now on, or does so no more. */
export function followAutomation(world: World, agent: AgentRecord): void {
  for (const member of poolOf(world, agent.id)) {
    const { plan } = member;
    if (!plan || plan.kind === 'exit') continue;
    if (isAutomatic(agent)) release(world, agent, member, plan);
    else holdAgain(plan);
  }
}

/** Sends the next approved mail to each person, or those named, as soon as the mailbox is free. */
export function sendNow(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  keys: readonly string[] = [],
): StoredStep[] {
  mustBeReady(world, agent, member);
  const open =
    member.plan?.steps.filter(
      (step) => step.status === 'PENDING' && step.is_approved && !step.send_now_since,
    ) ?? [];
  const chosen = keys.length
    ? open.filter(({ step_key }) => keys.includes(step_key))
    : open.filter(
        (step, place) => open.findIndex(({ contact_id }) => contact_id === step.contact_id) === place,
      );
  for (const step of chosen) step.send_now_since = world.time();
  live(world);
  return chosen;
}

function tag(world: World, member: PoolMember, tags: readonly number[]): void {
  const company = companyOfMember(world, member);
  if (company) company.tag_ids = [...new Set([...company.tag_ids, ...tags])];
}

/** From now on the user writes to this customer. */
export function takeOver(world: World, member: PoolMember, tags: readonly number[] = []): void {
  tag(world, member, tags);
  settleReviews(world, member);
  leave(world, member, 'awaiting_human');
}

/** Gives the company back to its group, or to the first one when it is in none. */
export function returnToSea(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  reason: string,
  tags: readonly number[] = [],
): void {
  tag(world, member, tags);
  settleReviews(world, member);
  leave(world, member, 'exited');
  const group = world
    .get(seaGroups)
    .find(({ user_id, is_default }) => is_default && user_id === agent.user_id);
  const company = companyOfMember(world, member);
  if (!company) return;
  company.sea_group_id ??= group?.id ?? null;
  company.outreach_return = { last_followed_at: world.time(), agent_name: agent.name, reason };
}

/** Takes a proposed company into the pool for good. */
export function enroll(world: World, member: PoolMember): void {
  member.started_at ??= world.time();
  settleReviews(world, member);
}
