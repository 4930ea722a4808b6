import type { World } from '../../core';
import { mailsOfMember } from '../mails/mails';
import { mailStatusOf } from '../mails/status';
import type { PoolMember, SentMail, StoredReview, StoredStep } from '../records';
import { timezoneOf } from '../work-hours';
import { agentOfMember, companyOfMember } from './members';
import { progressOf } from './progress';
import { reviewsOf } from './reviews';
import { isAwaiting, memberStatusOf } from './status';

function toStepBody(step: StoredStep, sent: readonly SentMail[]) {
  const {
    is_approved: _approved,
    is_released: _released,
    fails_again: _fails,
    send_now_since,
    id,
    ...fields
  } = step;
  const mail = sent.find(({ step_id }) => step_id === id);
  // For a mail that was not sent yet, all others are earlier.
  const isEarlier = ({ sent_at }: SentMail) => step.executed_at === null || sent_at < step.executed_at;
  const previousMail = sent.findLast((one) => one.contact_id === step.contact_id && isEarlier(one));
  return {
    ...fields,
    action: 'email.send_mail',
    send_immediately: send_now_since !== null,
    last_sent_at: previousMail?.sent_at ?? null,
    ...(mail
      ? {
          email_record_id: mail.id,
          email_status: mailStatusOf(mail),
          reply_unread: mail.replies.some(({ is_read }) => !is_read),
          open_count: mail.opened_at.length,
        }
      : {}),
  };
}

function toPlanBody(world: World, member: PoolMember) {
  const agent = agentOfMember(world, member);
  if (!member.plan || !agent) return null;
  const { steps, ...plan } = member.plan;
  const sent = mailsOfMember(world, member);
  const all_steps = steps.map((step) => toStepBody(step, sent));
  return {
    ...plan,
    daily_digest: progressOf({ steps }, sent),
    mission_id: member.id,
    workflow_id: `mission-${member.id}`,
    agent_id: member.agent_id,
    company_basic_id: member.company_basic_id,
    company_name: companyOfMember(world, member)?.display_name ?? '',
    steps: all_steps.filter(({ status }) => status === 'AWAITING_APPROVAL'),
    all_steps,
    timezone: timezoneOf(agent),
    mission_status: member.left ? 'ENDED' : member.paused_at ? 'PAUSED' : 'RUNNING',
    card_status: member.paused_at ? 'paused' : 'active',
  };
}

export const toReviewBody = ({ id, agent_id, kind, title, created_at, ...payload }: StoredReview) => ({
  id,
  agent_id,
  kind,
  title,
  created_at,
  payload,
});

const LABELS: Record<string, string> = {
  pending_outreach: '待规划',
  pending_approval: '待审批',
  in_progress: '已审批',
  completed: '已完成',
  paused: '暂停',
  awaiting_human: '人工接管',
  exited: '已出触达池',
};

/** A member as shown in lists. */
export function toMemberBody(world: World, member: PoolMember) {
  const company = companyOfMember(world, member);
  const pool_status = memberStatusOf(world, member);
  const open = reviewsOf(world, member);
  const isAdjusting = member.plan && !member.plan.steps.length;
  return {
    agent_id: member.agent_id,
    company_basic_id: member.company_basic_id,
    display_name: company?.display_name ?? '',
    domain: company?.domain ?? null,
    website_url: company?.website_url ?? null,
    country_code: company?.country_code ?? null,
    industry: company?.industry ?? null,
    employees: company?.employees ?? null,
    key_contact: company?.key_contact ?? [],
    email_addresses: company?.email_addresses ?? [],
    in_pool: !member.left,
    pool_status,
    pool_status_label: isAdjusting ? '规划中' : (LABELS[pool_status] ?? ''),
    has_pending_review: !member.left && (open.length > 0 || Boolean(member.plan?.steps.some(isAwaiting))),
    pending_review_count: open.length,
    reviews: open.map(toReviewBody),
    plan: toPlanBody(world, member),
    enrolled_at: member.enrolled_at,
    last_sent_at: mailsOfMember(world, member).at(-1)?.sent_at ?? null,
  };
}
