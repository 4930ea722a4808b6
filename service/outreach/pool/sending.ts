import type { AgentRecord } from '../../agents/records';
import { SECOND } from '../../core/clock';
import type { World } from '../../core/world';
import { bookPoints, spendablePoints } from '../../credit/ledger';
import { mails, sendMail } from '../mails/mails';
import { canSend, mailboxOf } from '../mailboxes';
import type { PoolMember, StoredStep } from '../records';
import { isAtWork } from '../work-hours';
import { agentOfMember } from './members';
import { nameOf, reviewsOf } from './reviews';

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

/** When a step goes out if nothing comes between; null while it may not. */
function dueAt(world: World, agent: AgentRecord, member: PoolMember, step: StoredStep): number | null {
  if (step.status !== 'PENDING' || !step.is_approved || !agent.schedule_enabled) return null;
  if (step.send_now_since) return Math.max(Date.parse(step.send_now_since), nextTurn(world, agent));
  if (!isAtWork(agent, world.clock.now()) || reviewsOf(world, member).length) return null;
  return Date.parse(step.scheduled_at);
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
  if (member.plan) member.plan.updated_at = new Date(at).toISOString();
}

/** Sends what is due by now, in the order in which it falls due. */
export function sendDue(world: World, members: readonly PoolMember[]): void {
  const ready = members.filter(({ left, paused_at, plan }) => !left && !paused_at && plan?.kind === 'step');
  for (;;) {
    const [first] = ready
      .flatMap((member) => {
        const agent = agentOfMember(world, member);
        if (!agent || !canSend(world, agent) || spendablePoints(world, agent.user_id) < MAIL_POINTS)
          return [];
        return (member.plan?.steps ?? []).flatMap((step) => {
          const at = dueAt(world, agent, member, step);
          return at !== null && at <= world.clock.now() ? [{ agent, member, step, at }] : [];
        });
      })
      .toSorted((a, b) => a.at - b.at);
    if (!first) return;
    send(world, first.agent, first.member, first.step, first.at);
  }
}
