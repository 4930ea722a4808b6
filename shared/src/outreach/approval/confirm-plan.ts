import { reasonOf } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { resumeOutreachPoolMember } from '../calls/members';
import { signalOutreachConfirmComplete, signalOutreachConfirmPlan } from '../calls/workflows';
import type { OutreachPlanCard } from '../model/plan';
import { failure } from './decide';
import { checkNoneNewlyApproved, readPlan } from './plan-checks';
import { isConfirmedAsWhole } from './plan-steps';

/**
 * Confirms a plan, or the end of the outreach.
 * @param resumesFirst resumes a paused company, which the confirmation itself does not
 */
export async function confirmPlan(card: OutreachPlanCard, resumesFirst: boolean): Promise<ApiResult> {
  const { kind, workflow_id = '', agent_id = 0, company_basic_id = 0 } = card;
  const isEnd = kind === 'exit';
  if (isEnd) {
    // The end cancels all mails, even those that were just approved on another device.
    const checked = await checkNoneNewlyApproved(card);
    if (checked.error !== undefined) return checked;
  }
  if (resumesFirst) {
    const resumed = await resumeOutreachPoolMember(agent_id, company_basic_id);
    if (resumed.error !== undefined) return resumed;
  }
  const confirm = isEnd ? signalOutreachConfirmComplete : signalOutreachConfirmPlan;
  const response = await confirm(workflow_id, {
    isCostly: !isEnd,
    read: () => readPlan(card),
    // A confirmed plan is of another kind: its steps are decided one by one.
    find: ({ plan }) => (plan?.kind && !isConfirmedAsWhole(plan) ? plan : undefined),
  });
  if (response.error === undefined) return response;
  const reason = reasonOf(response, isEnd ? '确认结束失败' : '批准计划失败');
  return failure(resumesFirst ? `已恢复触达，但没有${isEnd ? '结束' : '批准'}：${reason}` : reason);
}
