import type { AgentRecord } from '../../agents/records';
import { SECOND } from '../../core/clock';
import type { World } from '../../core/world';
import { bookPoints, canAfford } from '../../credit/ledger';
import { mails, sendMail } from '../mails/mails';
import { canSend, mailboxOf } from '../mailboxes';
import type { PoolMember, StoredStep } from '../records';
import { isAtWork, nextAtWork } from '../work-hours';
import { agentOfMember } from './members';
import { nameOf, reviewsOf } from './reviews';
import { isOpen } from './status';

export const MAIL_POINTS = 2;
/** Mails that are sent at once leave a mailbox one after another. */
const TURN = 15 * SECOND;

/** When the mailbox is free for the next of them. */
function nextTurn(world: World, agent: AgentRecord): number {
  const mailbox = mailboxOf(world, agent)?.id;
  const latest = world
    .get(mails)
    .filter(({ email_account_id }) => email_account_id === mailbox)
    .reduce((time, { sent_at }) => Math.max(time, Date.parse(sent_at)), 0);
  return latest + TURN;
}

const isCleared = ({ status, is_approved }: StoredStep): boolean => status === 'PENDING' && is_approved;
const iso = (time: number) => new Date(time).toISOString();

/** When a step goes out if nothing comes between; null while it may not. */
function dueAt(world: World, agent: AgentRecord, step: StoredStep): number | null {
  if (!isCleared(step)) return null;
  if (step.send_now_since) return Math.max(Date.parse(step.send_now_since), nextTurn(world, agent));
  const at = nextAtWork(agent, Date.parse(step.scheduled_at));
  return isAtWork(agent, at) ? at : null;
}

/** A late mail goes out from now on; those after it to the same person keep their distance. */
export function catchUp(world: World, agent: AgentRecord, { plan }: PoolMember, step: StoredStep): void {
  const late = world.clock.now() - Date.parse(step.scheduled_at);
  if (late <= 0) return;
  const isAfter = (other: StoredStep) =>
    isOpen(other) && other.contact_id === step.contact_id && other.sequence_no > step.sequence_no;
  for (const other of plan?.steps.filter(isAfter) ?? [])
    other.scheduled_at = iso(nextAtWork(agent, Date.parse(other.scheduled_at) + late));
  step.scheduled_at = world.time();
}

/** Nothing goes to a company that rests or has answered, for a paused assistant, without a mailbox or without points. */
function isHeld(world: World, agent: AgentRecord, member: PoolMember): boolean {
  const mayWrite = agent.schedule_enabled && canSend(world, agent) && !member.paused_at;
  return !mayWrite || reviewsOf(world, member).length > 0 || !canAfford(world, agent.user_id, MAIL_POINTS);
}

/** What fell due while a company was held back did not go out then, and does not all go out at once now. */
function goOn(world: World, agent: AgentRecord, member: PoolMember): void {
  member.was_held = false;
  for (const step of member.plan?.steps.filter(isCleared) ?? []) {
    catchUp(world, agent, member, step);
    if (step.send_now_since) step.send_now_since = world.time();
  }
}

function send(world: World, agent: AgentRecord, member: PoolMember, step: StoredStep, at: number): void {
  sendMail(world, member, step, at);
  const title = `触达${nameOf(world, member)}消耗`;
  bookPoints(world, { user_id: agent.user_id, operation: '邮件触达', points: -MAIL_POINTS, title });
  // Now the next one to the same person has its turn.
  const next = member.plan?.steps.find(
    (other) => other.contact_id === step.contact_id && other.status === 'PENDING' && !other.is_approved,
  );
  if (next) next.status = 'AWAITING_APPROVAL';
  if (member.plan) member.plan.updated_at = iso(at);
}

/** Sends what is due by now, in the order in which it falls due. */
export function sendDue(world: World, members: readonly PoolMember[]): void {
  const ready = members.flatMap((member) => {
    const agent = agentOfMember(world, member);
    return agent && !member.left && member.plan?.kind === 'step' ? [{ agent, member }] : [];
  });
  for (const { agent, member } of ready)
    if (isHeld(world, agent, member)) member.was_held = true;
    else if (member.was_held) goOn(world, agent, member);
  for (;;) {
    const first = ready
      .flatMap(({ agent, member }) =>
        (member.plan?.steps ?? []).flatMap((step) => {
          const at = dueAt(world, agent, step);
          return at !== null && at <= world.clock.now() ? [{ agent, member, step, at }] : [];
        }),
      )
      .toSorted((a, b) => a.at - b.at)
      .find(({ agent, member }) => !isHeld(world, agent, member));
    if (!first) return;
    send(world, first.agent, first.member, first.step, first.at);
  }
}
