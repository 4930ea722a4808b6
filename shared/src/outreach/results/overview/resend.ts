import { formatOpsApiError } from '@/core/errors';
import { readBody, type ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, resolveOutcome } from '@/core/http/lost-response';
import { wholeBody } from '@/core/http/read-response';
import { readBeforeAction, STATE_UNKNOWN } from '@/core/http/read-before-action';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { stepsOfPlan } from '../../approval/plan-steps';
import { hasChanged } from '../../approval/step-changes';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import { retryOutreachFailedStep } from '../../calls/workflows';
import type { OutreachOverviewAction, OutreachPoolMemberDetail } from './data';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanStep } from '../../model/plan';
import { isDoneStepStatus } from '../../model/step-status';
import type { LoadedDetail } from './load-detail';
import { readOverview } from './read-overview';

interface ResendResult {
  already_done?: boolean;
  sent?: boolean;
  status?: string;
  message?: string;
}
const FAILED_MESSAGE = '重新发送失败';

/** Reads the result of resending: whether the mail was sent, and the message for the user. */
export function readResendResult(response: ApiResult<ResendResult>): { isSent: boolean; message: string } {
  if (response.error !== undefined)
    return { isSent: false, message: formatOpsApiError(response.data ?? response.error, FAILED_MESSAGE) };
  const result = response.data;
  const isSent = result.already_done === true || result.sent === true || result.status === 'sent';
  return { isSent, message: result.message || (isSent ? '已重新发送' : FAILED_MESSAGE) };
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
 * Checks the newest state before resending; fails if the mail's text or recipient has changed since it was displayed.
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

type ResendBody = ResendResult & { data?: ResendResult | null };
/** The result is in `data` or is the body itself. An empty one counts as a lost response. */
async function requestResend(workflow: string, step: string): Promise<ApiResult<ResendResult>> {
  const response = (await retryOutreachFailedStep(workflow, step)) as ApiResult<ResendBody>;
  const findResult = (body: ResendBody) => {
    const result = body.data === undefined ? body : body.data;
    return result && wholeBody(result);
  };
  return readBody(response, findResult, FAILED_MESSAGE);
}

/**
 * Resends a failed mail. After a lost response, looks in the plan whether the mail was sent: a wrong failure message would make
 * the user write it again.
 */
export async function resend(workflow: string, step: string, agentId: number | null, companyId: number) {
  const request = unansweredRequests.beginOne(`resend ${workflow}`, step);
  // If an earlier attempt is still unanswered, nothing is sent again: the 504 makes `resolveOutcome` look for that attempt's result.
  const response = request.isRepeated
    ? { error: FAILED_MESSAGE, status: GATEWAY_TIMEOUT }
    : await requestResend(workflow, step);
  const findSent = ({ plan }: OutreachPoolMember): ResendResult | undefined => {
    const isSent = stepsOfPlan(plan).some(
      ({ step_key, status }) => step_key === step && isDoneStepStatus(status),
    );
    return isSent ? { sent: true } : undefined;
  };
  const outcome =
    agentId === null
      ? response
      : await resolveOutcome(response, () => getOutreachPoolMemberDetail(agentId, companyId), findSent);
  unansweredRequests.forget(request.token);
  return readResendResult(outcome);
}

/** Marks the action as sent at once, before the reload. */
export function markStepSent(detail: LoadedDetail, stepKey: string | null | undefined): LoadedDetail {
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
