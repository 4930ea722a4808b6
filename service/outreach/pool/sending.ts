import type { AgentRecord } from '../../agents/records';
import { SECOND, type World } from '../../core';
import { bookPoints, canAfford } from '../../credit/ledger';
import { mails, sendMail } from '../mails/mails';
import { canSend, mailboxOf } from '../mailboxes';
import type { PoolMember, StoredStep } from '../records';
import { nextWorkTime } from '../work-hours';
import { agentOfMember, poolOf } from './members';
import { companyNameOf, reviewsOf } from './reviews';
import { isOpen } from './status';

export const MAIL_POINTS = 2;
/** Minimum interval between immediate mails of one mailbox. */
const SEND_INTERVAL = 15 * SECOND;

/** Time at which the mailbox may send the next immediate mail. */
function nextSendTime(world: World, agent: AgentRecord): number {
  const mailbox = mailboxOf(world, agent)?.id;
  const latest = world
    .get(mails)
    .filter(({ email_account_id }) => email_account_id === mailbox)
    .reduce((time, { sent_at }) => Math.max(time, Date.parse(sent_at)), 0);
  return latest + SEND_INTERVAL;
}

const isReadyToSend = ({ status, is_approved }: StoredStep): boolean => status === 'PENDING' && is_approved;
const iso = (time: number) => new Date(time).toISOString();

/** Time at which a step will be sent; null while it may not be sent. */
function dueAt(world: World, agent: AgentRecord, step: StoredStep): number | null {
  if (!isReadyToSend(step)) return null;
  if (step.send_now_since) return Math.max(Date.parse(step.send_now_since), nextSendTime(world, agent));
  return nextWorkTime(agent, Date.parse(step.scheduled_at));
}

/** Moves an overdue mail to the next time at which it can be sent, and later mails to the same contact by as much. */
export function rescheduleOverdue(world: World, agent: AgentRecord, { plan }: PoolMember, step: StoredStep) {
  const [planned, now] = [Date.parse(step.scheduled_at), world.clock.now()];
  if (planned >= now) return;
  const next = step.send_now_since ? now : nextWorkTime(agent, now);
  const isAfter = (other: StoredStep) =>
    isOpen(other) && other.contact_id === step.contact_id && other.sequence_no > step.sequence_no;
  for (const other of plan?.steps.filter(isAfter) ?? [])
    other.scheduled_at = iso(nextWorkTime(agent, Date.parse(other.scheduled_at) + next - planned));
  step.scheduled_at = iso(next);
}

/** Whether the agent may send mails now: it is not paused and has a usable mailbox and enough points. */
const isSending = (world: World, agent: AgentRecord): boolean =>
  agent.schedule_enabled && canSend(world, agent) && canAfford(world, agent.user_id, MAIL_POINTS);
const isHeld = (world: World, member: PoolMember): boolean =>
  member.paused_at !== null || reviewsOf(world, member).length > 0;

/** Number of the assistant's mails that are due and could be sent if there were points. */
export const countHeldForPoints = (world: World, agent: AgentRecord): number =>
  !agent.schedule_enabled || !canSend(world, agent) || canAfford(world, agent.user_id, MAIL_POINTS)
    ? 0
    : poolOf(world, agent.id)
        .filter((member) => !member.left && !isHeld(world, member))
        .flatMap(({ plan }) => (plan?.kind === 'step' ? plan.steps : []))
        .filter((step) => (dueAt(world, agent, step) ?? Infinity) <= world.clock.now()).length;

/** Reschedules mails that became due while sending was blocked, so that they are not all sent at once. */
function unblock(world: World, agent: AgentRecord, member: PoolMember): void {
  member.was_held = false;
  for (const step of member.plan?.steps.filter(isReadyToSend) ?? []) {
    rescheduleOverdue(world, agent, member, step);
    if (step.send_now_since) step.send_now_since = world.time();
  }
}

function send(world: World, agent: AgentRecord, member: PoolMember, step: StoredStep, at: number): void {
  sendMail(world, member, step, at);
  const title = `触达 ${companyNameOf(world, member)} 消耗`;
  bookPoints(world, { user_id: agent.user_id, operation: '邮件触达', points: -MAIL_POINTS, title });
  if (member.plan) member.plan.updated_at = iso(at);
}

/** Sends all due mails, in order of their due times. */
export function sendDue(world: World, members: readonly PoolMember[]): void {
  const ready = members.flatMap((member) => {
    const agent = agentOfMember(world, member);
    return agent && !member.left && member.plan?.kind === 'step' ? [{ agent, member }] : [];
  });
  const sending = new Set(
    [...new Set(ready.map(({ agent }) => agent))].filter((agent) => isSending(world, agent)),
  );
  for (const { agent, member } of ready)
    if (!sending.has(agent) || isHeld(world, member)) member.was_held = true;
    else if (member.was_held) unblock(world, agent, member);
  for (;;) {
    const first = ready
      .flatMap(({ agent, member }) =>
        (member.plan?.steps ?? []).flatMap((step) => {
          const at = dueAt(world, agent, step);
          return at !== null && at <= world.clock.now() ? [{ agent, member, step, at }] : [];
        }),
      )
      .toSorted((a, b) => a.at - b.at)
      .find(({ agent, member }) => isSending(world, agent) && !isHeld(world, member));
    if (!first) return;
    send(world, first.agent, first.member, first.step, first.at);
  }
}
