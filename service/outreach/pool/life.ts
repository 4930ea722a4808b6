import { DAY, SECOND } from '../../core/clock';
import { beforeEachRequest } from '../../core/jobs';
import type { World } from '../../core/world';
import { mailsOfMember } from '../mails/mails';
import { tradeOf } from '../../trade/trade';
import { notify } from '../notices';
import type { PoolMember } from '../records';
import { agentOfMember, companyOfMember, hasMembers, members } from './members';
import { addReview, failedPlanReview, handoffReview, returnReview } from './reviews';
import { sendDue } from './sending';
import { isAwaiting, isOpen } from './status';
import { writeSteps } from './write-plan';

/** A plan exists after six seconds, its mails are written after ten. */
const PLANNED_AFTER = 6 * SECOND;
const WRITTEN_AFTER = 10 * SECOND;
/** So long after the last mail nobody answers any more. */
const SILENCE = 3 * DAY;

function plan(world: World, member: PoolMember): void {
  const began = Date.parse(member.started_at ?? '');
  const spent = world.clock.now() - began;
  if (!(spent >= PLANNED_AFTER) || member.plan?.steps.length || member.is_concluded) return;
  const created_at = new Date(began + PLANNED_AFTER).toISOString();
  member.plan ??= { kind: 'step', steps: [], created_at, updated_at: created_at };
  const [agent, company] = [agentOfMember(world, member), companyOfMember(world, member)];
  if (spent < WRITTEN_AFTER || !agent || !company) return;
  const steps = writeSteps(member, agent, company, began + WRITTEN_AFTER, tradeOf(world, agent.user_id));
  const updated_at = new Date(began + WRITTEN_AFTER).toISOString();
  const name = company.display_name;
  if (!steps.length) {
    Object.assign(member, { plan: null, is_concluded: true });
    addReview(world, failedPlanReview(member), updated_at);
    notify(
      world,
      agent,
      'plan_failure',
      '一个客户的开发计划未能生成',
      `${name}：没有找到可用的联系人邮箱。`,
      name,
    );
    return;
  }
  Object.assign(member.plan, { steps, updated_at });
  if (steps.some(isAwaiting))
    notify(
      world,
      agent,
      'step_approval',
      '有一封开发信等待你确认',
      `给 ${name} 的第 1 封邮件已写好，确认后发送。`,
      name,
    );
}

/** What has not gone out goes where the person is reached now. */
function readdress(world: World, member: PoolMember): void {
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

/** Brings replies before the user, and the end of a sequence that nobody has answered. */
function tell(world: World, member: PoolMember): void {
  const agent = agentOfMember(world, member);
  const steps = member.plan?.steps ?? [];
  if (!agent || !steps.length || member.is_concluded) return;
  const sent = mailsOfMember(world, member);
  const reply = sent
    .flatMap(({ replies }) => replies)
    .find(({ at, is_auto_reply }) => !is_auto_reply && at > member.told_until);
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
  const isAnswered = sent.some(({ replies }) => replies.some(({ is_auto_reply }) => !is_auto_reply));
  if (steps.some(isOpen) || isAnswered || !(latest + SILENCE <= world.clock.now())) return;
  member.is_concluded = true;
  addReview(world, returnReview(member));
}

/** Brings every pool up to the clock: planned, sent, answered. */
export function live(world: World): void {
  const stays = world.get(members).filter(({ started_at, left }) => started_at && !left);
  for (const member of stays) plan(world, member);
  for (const member of stays) readdress(world, member);
  sendDue(world, stays);
  for (const member of stays) tell(world, member);
}
beforeEachRequest((world) => {
  if (hasMembers(world)) live(world);
});
