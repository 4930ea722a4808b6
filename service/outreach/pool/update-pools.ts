import { beforeEachRequest, DAY, SECOND, type World } from '../../core';
import { tradeOf } from '../../trade/trade';
import { mailsOfMember } from '../mails/mails';
import { notify } from '../notify';
import type { PoolMember } from '../records';
import { announceMails, updateMailNotices } from './mail-notices';
import { agentOfMember, companyOfMember, hasPools, members } from './members';
import { addReview, DETAILS_MISSING, failedPlanReview, handoffReview, returnReview } from './reviews';
import { sendDue } from './sending';
import { isAwaiting, isOpen } from './status';
import { canWriteMails, writeSteps } from './write-plan';
import { hasPersonalReply, personalReplies } from '../mails/status';

/** Times after the start at which the plan exists and its mails are written. */
const PLANNED_AFTER = 6 * SECOND;
const WRITTEN_AFTER = 10 * SECOND;
/** Without a reply for this long after the last mail, the sequence ends. */
const REPLY_TIMEOUT = 3 * DAY;

function writeDuePlan(world: World, member: PoolMember): void {
  if (!member.started_at || member.plan?.steps.length || member.is_concluded) return;
  const startedAt = Date.parse(member.started_at);
  const elapsed = world.clock.now() - startedAt;
  if (elapsed < PLANNED_AFTER) return;
  const created_at = new Date(startedAt + PLANNED_AFTER).toISOString();
  member.plan ??= { kind: 'step', steps: [], created_at, updated_at: created_at };
  const [agent, company] = [agentOfMember(world, member), companyOfMember(world, member)];
  if (elapsed < WRITTEN_AFTER || !agent || !company) return;
  const trade = tradeOf(world, agent.user_id);
  const canWrite = canWriteMails(agent, trade);
  const steps = canWrite ? writeSteps(member, agent, company, startedAt + WRITTEN_AFTER, trade) : [];
  const updated_at = new Date(startedAt + WRITTEN_AFTER).toISOString();
  const name = company.display_name;
  if (!steps.length) {
    Object.assign(member, { plan: null, is_concluded: true });
    const review = failedPlanReview(member, canWrite ? undefined : DETAILS_MISSING);
    addReview(world, review, updated_at);
    notify(world, agent, 'plan_failure', '一个客户的开发计划未能生成', `${name}：${review.summary}`, name);
    return;
  }
  Object.assign(member.plan, { steps, updated_at });
  if (steps.some(isAwaiting)) announceMails(world, agent, member);
}

/** Updates open steps with the contact's current name and address. */
function updateRecipients(world: World, member: PoolMember): void {
  const people = companyOfMember(world, member)?.key_contact ?? [];
  for (const step of member.plan?.steps.filter(isOpen) ?? []) {
    const person = people.find(({ contact_uid }) => contact_uid === step.contact_id);
    if (!person?.email.includes('@')) continue;
    Object.assign(step, {
      contact_name: person.name,
      contact_title: person.title,
      contact_email: person.email,
    });
  }
}

/** Reports new replies, and the end of a sequence without a reply. */
function reportResults(world: World, member: PoolMember): void {
  const agent = agentOfMember(world, member);
  const steps = member.plan?.steps ?? [];
  if (!agent || !steps.length || member.is_concluded) return;
  const sent = mailsOfMember(world, member);
  const reply = personalReplies(sent).find(({ at }) => at > member.told_until);
  if (reply) {
    member.told_until = reply.at;
    addReview(world, handoffReview(world, member), reply.at);
    const name = companyOfMember(world, member)?.display_name ?? '';
    notify(
      world.at(Date.parse(reply.at)),
      agent,
      'mail_reply',
      '客户回复了你的邮件',
      `${name}：${reply.insight?.summary ?? reply.text}`,
      name,
    );
  }
  const latest = Math.max(...sent.map(({ sent_at }) => Date.parse(sent_at)));
  const isAnswered = sent.some(hasPersonalReply);
  if (steps.some(isOpen) || isAnswered || !(latest + REPLY_TIMEOUT <= world.clock.now())) return;
  member.is_concluded = true;
  addReview(world, returnReview(member));
}

/** Updates all pools to the current time: plans, sends and reports replies. */
export function updatePools(world: World): void {
  const active = world.get(members).filter(({ started_at, left }) => started_at && !left);
  for (const member of active) writeDuePlan(world, member);
  for (const member of active) updateRecipients(world, member);
  sendDue(world, active);
  for (const member of active) reportResults(world, member);
  updateMailNotices(world);
}
beforeEachRequest((world) => {
  if (hasPools(world)) updatePools(world);
});
