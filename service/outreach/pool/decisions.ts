import { agentOf } from '../../agents/visible';
import type { AgentRecord } from '../../agents/records';
import type { Call } from '../../core/call';
import { findOr404 } from '../../core/resource';
import type { Routes } from '../../core/router';
import type { PoolMember, StoredReview } from '../records';
import { enroll, returnToSea, takeOver } from './deeds';
import { companyOfMember, leave, memberOf } from './members';
import { reviews, settleReviews } from './reviews';
import { showReview } from './show';

/** Does what a review proposes for one company, and says what came of it. */
function confirm({ world }: Call, agent: AgentRecord, review: StoredReview, member: PoolMember) {
  const company = companyOfMember(world, member);
  const { company_basic_id } = member;
  if (!company || company.deleted_at) {
    settleReviews(world, member);
    leave(world, member, 'exited');
    return {
      company_basic_id,
      ok: true,
      action: 'abnormal_removed',
      message: '数据异常，已帮你移除，请重新补池',
    };
  }
  if (company.outreach_agent_id !== agent.id) {
    settleReviews(world, member);
    leave(world, member, 'exited');
    const message = '该公司已在其他助手中触达，审批已关闭';
    return { company_basic_id, ok: true, action: 'noop_other_agent', message };
  }
  if (review.kind === 'outreach_pool_fill') enroll(world, member);
  else if (review.kind === 'outreach_complete') takeOver(world, member);
  else returnToSea(world, agent, member, review.summary);
  return { company_basic_id, ok: true, action: 'confirmed', message: '' };
}

function reject({ world }: Call, review: StoredReview, member: PoolMember): void {
  settleReviews(world, member);
  if (review.kind === 'outreach_pool_fill') leave(world, member, 'exited');
  // Plans again, perhaps for somebody who is known by now.
  else if (review.plan_failure)
    Object.assign(member, { started_at: world.time(), is_concluded: false, plan: null });
}

function decide(call: Call) {
  const agent = agentOf(call);
  const mine = call.world.get(reviews).filter(({ agent_id }) => agent_id === agent.id);
  const review = findOr404(mine, call.params['review'], '该建议已处理');
  const named = call.list('company_basic_ids').map(Number);
  const ids = review.companies.map(({ company_basic_id }) => company_basic_id);
  const chosen = named.length ? ids.filter((id) => named.includes(id)) : ids;
  const concerned = chosen.flatMap((id) => memberOf(call.world, agent.id, id) ?? []);
  return { agent, review, concerned };
}

export function decisionRoutes(on: Routes): void {
  on.post('/agents/:id/reviews/:review/confirm', (call) => {
    const { agent, review, concerned } = decide(call);
    const results = concerned.map((member) => confirm(call, agent, review, member));
    return { data: { review: showReview(review), results, failures: [] } };
  });
  on.post('/agents/:id/reviews/:review/reject', (call) => {
    const { review, concerned } = decide(call);
    for (const member of concerned) reject(call, review, member);
    return { data: { review: showReview(review) } };
  });
}
