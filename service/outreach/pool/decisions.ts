import { agentOf } from '../../agents/visible';
import type { AgentRecord } from '../../agents/records';
import { findOr404, routes, type Call } from '../../core';
import type { PoolMember, StoredReview } from '../records';
import { enroll, MEMBER_ACTIONS } from './actions';
import { companyOfMember, removeFromPool, findMember } from './members';
import { reviews, closeReviews } from './reviews';
import { toReviewBody } from './response-bodies';

/** Carries out a review's proposal for one company and returns the result. */
function confirm({ world }: Call, agent: AgentRecord, review: StoredReview, member: PoolMember) {
  const company = companyOfMember(world, member);
  const report = (action: string, message = '') => ({
    company_basic_id: member.company_basic_id,
    ok: true,
    action,
    message,
  });
  if (!company || company.deleted_at || company.outreach_agent_id !== agent.id) {
    closeReviews(world, member);
    removeFromPool(world, member, 'exited');
    return !company || company.deleted_at
      ? report('abnormal_removed', '数据异常，已帮你移除，请重新补池')
      : report('noop_other_agent', '该公司已在其他助手中触达，审批已关闭');
  }
  if (review.kind === 'outreach_pool_fill') enroll(world, member);
  else if (review.kind === 'outreach_complete') MEMBER_ACTIONS.human_takeover(world, agent, member, {});
  else MEMBER_ACTIONS.return_to_sea(world, agent, member, { reason: review.summary });
  return report('confirmed');
}

function reject({ world }: Call, review: StoredReview, member: PoolMember): void {
  closeReviews(world, member);
  if (review.kind === 'outreach_pool_fill') removeFromPool(world, member, 'exited');
  // The customer has replied; the next planned mail would ignore that.
  else if (review.kind === 'outreach_complete') member.paused_at ??= world.time();
  // Plans again; the company may have contacts by now.
  else if (review.plan_failure)
    Object.assign(member, { started_at: world.time(), is_concluded: false, plan: null });
}

function findReview(call: Call) {
  const agent = agentOf(call);
  const mine = call.world.get(reviews).filter(({ agent_id }) => agent_id === agent.id);
  const review = findOr404(mine, call.params['review'], '该建议已处理');
  const requestedIds = call.list('company_basic_ids').map(Number);
  const ids = review.companies.map(({ company_basic_id }) => company_basic_id);
  const selectedIds = requestedIds.length ? ids.filter((id) => requestedIds.includes(id)) : ids;
  const members = selectedIds.flatMap((id) => findMember(call.world, agent.id, id) ?? []);
  return { agent, review, members };
}

export default routes((on) => {
  on.post('/agents/:id/reviews/:review/confirm', (call) => {
    const { agent, review, members } = findReview(call);
    const results = members.map((member) => confirm(call, agent, review, member));
    return { data: { review: toReviewBody(review), results, failures: [] } };
  });
  on.post('/agents/:id/reviews/:review/reject', (call) => {
    const { review, members } = findReview(call);
    for (const member of members) reject(call, review, member);
    return { data: { review: toReviewBody(review) } };
  });
});
