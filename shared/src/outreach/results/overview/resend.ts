import { formatOpsApiError } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { readBeforeAction, STATE_UNKNOWN } from '@/core/http/read-before-action';
import { isSent, stepsOfPlan } from '../../approval/plan-steps';
import { hasChanged } from '../../approval/step-changes';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import { retryOutreachFailedStep, type StepRetried } from '../../calls/workflows';
import type { OutreachPlanStep } from '../../model/plan';
import type { OutreachOverviewAction, OutreachPoolMemberDetail } from './data';
import type { LoadedDetail } from './load-detail';
import { readOverview } from './read-overview';

const FAILED_MESSAGE = '重新发送失败';

/** Reads the result of resending: whether the mail was sent, and the message for the user. */
export function readResendResult(response: ApiResult<StepRetried>): { isSent: boolean; message: string } {
  if (response.error !== undefined)
    return { isSent: false, message: formatOpsApiError(response.data ?? response.error, FAILED_MESSAGE) };
  const result = response.data;
  const wasSent = result.already_done === true || result.sent === true || result.status === 'sent';
  return { isSent: wasSent, message: result.message || (wasSent ? '已重新发送' : FAILED_MESSAGE) };
}

const toPlanStep = ({
  subject,
  full_text,
  contact_id,
  contact_name,
}: OutreachOverviewAction): OutreachPlanStep => ({
  subject: subject ?? null,
  full_text: full_text ?? null,
  contact_id: contact_id ?? null,
  contact_name: contact_name ?? null,
});

/**
 * Checks the newest state before resending; fails if the mail's text or recipient is known to have changed since it was displayed.
 */
export async function checkUnchanged(
  displayed: OutreachOverviewAction,
  agentId: number,
  companyId: number,
): Promise<ApiResult<null>> {
  const response = await readBeforeAction(() =>
    getOutreachPoolMemberDetail<OutreachPoolMemberDetail>(agentId, companyId),
  );
  if (response.error !== undefined) return response;
  const steps = readOverview(response.data.overview)?.progress?.steps;
  if (!steps) return STATE_UNKNOWN;
  const current = steps.find(({ step_key }) => step_key === displayed.step_key);
  return current && !hasChanged(toPlanStep(displayed), toPlanStep(current))
    ? { data: null, status: 200 }
    : { error: '邮件刚刚被修改，还没有重新发送，请看过新内容后再发送', status: 409 };
}

/**
 * Sends a failed mail again. After a lost response, the plan tells whether it was sent: a wrong failure message would make the user
 * write it again.
 */
export const resend = async (workflow: string, step: string, agentId: number, companyId: number) =>
  readResendResult(
    await retryOutreachFailedStep(workflow, step, {
      isCostly: true,
      read: () => getOutreachPoolMemberDetail(agentId, companyId),
      find: ({ plan }) =>
        stepsOfPlan(plan).some((one) => one.step_key === step && isSent(one)) ? { sent: true } : undefined,
    }),
  );

/** Marks the action as sent at once, before the reload. */
export function markStepSent(detail: LoadedDetail, stepKey: string): LoadedDetail {
  const { member } = detail;
  const { overview } = member;
  if (!overview?.progress?.steps) return detail;
  const steps = overview.progress.steps.map((action) =>
    action.step_key === stepKey
      ? { ...action, state: 'sent', state_label: '已发送', email_status: 'delivered' }
      : action,
  );
  return {
    ...detail,
    member: { ...member, overview: { ...overview, progress: { ...overview.progress, steps } } },
  };
}
