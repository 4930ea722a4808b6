import { formatOpsApiError } from '@/core/errors';
import { readBody, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { wholeBody } from '@/core/http/read-response';
import { readBefore, STATE_UNKNOWN } from '@/core/http/read-before';
import { hasSameText, hasOtherRecipient, recipientOf, stepsOfPlan } from '../../approval/plan-steps';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import { retryOutreachFailedStep } from '../../calls/workflows';
import type { OutreachOverviewAction, OutreachPoolMemberDetail } from './data';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanStep } from '../../model/plan';
import { isDoneStepStatus } from '../../model/step-status';
import type { LoadedDetail } from './load-detail';
import { readOverview } from './read-overview';

interface Resent {
  already_done?: boolean;
  sent?: boolean;
  status?: string;
  message?: string;
}
const FAILED = '重新发送失败';

/** What became of another attempt: whether the mail is out, and what the user is told. */
export function readResent(response: ApiResult): { isSent: boolean; message: string } {
  if (response.error !== undefined)
    return { isSent: false, message: formatOpsApiError(response.data ?? response.error, FAILED) };
  const body = (response.data ?? {}) as Resent & { data?: Resent | null };
  const result = body.data ?? body;
  const isSent = result.already_done === true || result.sent === true || result.status === 'sent';
  return { isSent, message: result.message || (isSent ? '已重新发送' : FAILED) };
}

const mailOf = ({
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

/** Before a mail is sent again: a failure when its text or recipient has changed since its row was read. */
export async function readUnchanged(
  shown: OutreachOverviewAction,
  agentId: number,
  companyId: number,
): Promise<ApiResult<null>> {
  const response = await readBefore(() =>
    getOutreachPoolMemberDetail<OutreachPoolMemberDetail>(agentId, companyId),
  );
  if (response.error !== undefined) return response;
  const steps = readOverview(response.data.overview)?.progress?.steps;
  if (!steps) return STATE_UNKNOWN;
  const row = steps.find(({ step_key }) => step_key === shown.step_key);
  const [before, now] = [mailOf(shown), row && mailOf(row)];
  return now && hasSameText(before, now) && !hasOtherRecipient(recipientOf(before), now)
    ? { data: null, status: 200 }
    : { error: '邮件刚刚被修改，还没有重新发送，请看过新内容后再发送', status: 409 };
}

/**
 * Tries a mail again that could not be sent; nothing for a row that names no step. A mail that is out and told as failed would
 * be written once more by hand.
 */
export async function resend(
  { workflow_id, step_key }: OutreachOverviewAction,
  agentId: number | null,
  companyId: number,
) {
  const [workflow, step] = [workflow_id?.trim(), step_key?.trim()];
  if (!workflow || !step) return null;
  const response = readBody(
    (await retryOutreachFailedStep(workflow, step)) as ApiResult<{ data?: object | null }>,
    (body) => wholeBody((body.data === undefined ? body : body.data) ?? {}),
    FAILED,
  );
  if (agentId === null) return readResent(response);
  const outcome = await resolveOutcome<unknown, OutreachPoolMember>(
    response,
    () => getOutreachPoolMemberDetail(agentId, companyId),
    ({ plan }) =>
      stepsOfPlan(plan).some((known) => known.step_key === step && isDoneStepStatus(known.status))
        ? { sent: true }
        : undefined,
  );
  return readResent(outcome);
}

/** The row says so at once, before the service has been asked again. */
export function withStepSent(detail: LoadedDetail, stepKey: string | null | undefined): LoadedDetail {
  const { member } = detail;
  const { overview } = member;
  if (!overview?.progress?.steps) return detail;
  const steps = overview.progress.steps.map((row) =>
    row.step_key === stepKey ? { ...row, state: 'sent', state_label: '已发送', status: 'DONE' } : row,
  );
  return {
    ...detail,
    member: { ...member, overview: { ...overview, progress: { ...overview.progress, steps } } },
  };
}
