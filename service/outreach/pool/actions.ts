import type { AgentRecord } from '../../agents/records';
import { DAY, type World } from '../../core';
import { seaGroups } from '../../prospects/seed';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { updatePools } from './update-pools';
import { companyOfMember, removeFromPool, poolOf } from './members';
import { assertReady } from './readiness';
import { closeReviews } from './reviews';
import { rescheduleOverdue } from './sending';
import { isAwaiting, isOpen } from './status';
import { isAutomatic } from './write-plan';

/** The user's decisions about companies in a pool, for one company or for a batch. */

interface Approval {
  /** Resume a paused company first. */
  resume?: boolean;
  /** Send immediately instead of at the planned time. */
  now?: boolean;
}

export function approveStep(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  step: StoredStep,
  { resume, now }: Approval = {},
): void {
  if (resume) member.paused_at = null;
  assertReady(world, agent, member);
  if (!isOpen(step)) return;
  if (now) step.send_now_since ??= world.time();
  rescheduleOverdue(world, agent, member, step);
  Object.assign(step, { status: 'PENDING', is_approved: true, is_released: false });
}

/**
 * The next mail to each contact, or the one of the last twelve hours. Only this one may be sent immediately: others would overtake
 * it, or follow it on the same day.
 */
function nextSteps(world: World, { plan }: PoolMember): StoredStep[] {
  const isRecent = ({ status, executed_at }: StoredStep) =>
    status === 'COMPLETED' && executed_at !== null && world.clock.now() - Date.parse(executed_at) < DAY / 2;
  const current = plan?.steps.filter((step) => isOpen(step) || isRecent(step)) ?? [];
  return current.filter(
    (step, index) => current.findIndex(({ contact_id }) => contact_id === step.contact_id) === index,
  );
}

/** Approves all mails that await approval, and the plan itself. With `now`, those that are next for their contact are sent immediately. */
export function approveAll(world: World, agent: AgentRecord, member: PoolMember, now: boolean): void {
  if (member.plan?.kind === 'plan') member.plan.kind = 'step';
  const next = now ? nextSteps(world, member) : [];
  for (const step of member.plan?.steps.filter(isAwaiting) ?? [])
    approveStep(world, agent, member, step, { now: next.includes(step) });
}

function approveAutomatically(world: World, agent: AgentRecord, member: PoolMember, plan: StoredPlan): void {
  plan.kind = 'step';
  for (const step of plan.steps.filter(isAwaiting)) {
    rescheduleOverdue(world, agent, member, step);
    Object.assign(step, { status: 'PENDING', is_approved: true, is_released: true });
  }
}
/** The user has to approve mails that only full automation had approved. */
function revertAutomaticApprovals({ steps }: StoredPlan): void {
  const reverted = {
    status: 'AWAITING_APPROVAL',
    is_approved: false,
    is_released: false,
    send_now_since: null,
  };
  for (const step of steps.filter((one) => isOpen(one) && one.is_released)) Object.assign(step, reverted);
}
/** Applies a change of an assistant's automation mode to its pool. */
export function applyAutomationMode(world: World, agent: AgentRecord): void {
  for (const member of poolOf(world, agent.id)) {
    const { plan } = member;
    if (!plan || plan.kind === 'exit') continue;
    if (isAutomatic(agent)) approveAutomatically(world, agent, member, plan);
    else revertAutomaticApprovals(plan);
  }
}

const isSendable = ({ status, is_approved, send_now_since }: StoredStep): boolean =>
  status === 'PENDING' && is_approved && !send_now_since;
/** The next mail to each contact, if it is approved. */
export const nextMails = (world: World, member: PoolMember): string[] =>
  nextSteps(world, member)
    .filter(isSendable)
    .map(({ step_key }) => step_key);
/** Sends approved mails as soon as the mailbox is free. */
export function sendNow(
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  keys: readonly string[] = nextMails(world, member),
): StoredStep[] {
  assertReady(world, agent, member);
  const steps = member.plan?.steps.filter((step) => isSendable(step) && keys.includes(step.step_key)) ?? [];
  for (const step of steps) step.send_now_since = world.time();
  updatePools(world);
  return steps;
}

/** Confirms a proposed company. */
export function enroll(world: World, member: PoolMember): void {
  member.started_at ??= world.time();
  closeReviews(world, member);
}

export interface ActionOptions {
  reason?: string;
  /** Tags to add to the company. */
  tags?: readonly number[];
}
export type Action<Options = ActionOptions> = (
  world: World,
  agent: AgentRecord,
  member: PoolMember,
  options: Options,
) => void;

/** Actions for one company or for a batch, by the names that the client uses. */
export const MEMBER_ACTIONS = {
  pause(world, _, member) {
    member.paused_at ??= world.time();
  },
  resume(_world, _agent, member) {
    member.paused_at = null;
  },
  /** Removes the company from the pool; the user continues the conversation. */
  human_takeover(world, _, member, { tags = [] }) {
    const company = companyOfMember(world, member);
    if (company) company.tag_ids = [...new Set([...company.tag_ids, ...tags])];
    closeReviews(world, member);
    removeFromPool(world, member, 'awaiting_human');
  },
  /** Returns a company to its group, or to the default group when it has none. */
  return_to_sea(world, agent, member, { reason = '', tags = [] }) {
    const company = companyOfMember(world, member);
    closeReviews(world, member);
    removeFromPool(world, member, 'exited');
    if (!company) return;
    const group = world.ownedBy(seaGroups, agent.user_id).find(({ is_default }) => is_default);
    company.tag_ids = [...new Set([...company.tag_ids, ...tags])];
    company.sea_group_id ??= group?.id ?? null;
    company.outreach_return = { last_followed_at: world.time(), agent_name: agent.name, reason };
  },
} satisfies Record<string, Action>;
