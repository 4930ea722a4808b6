import { JSON_TYPE, readBody, sendChange, type ApiResult } from '@/core/http';
import type { Finding } from '@/core/http/once';
import { flag, listOf, number, recordWithoutNulls, text } from '@/core/http/read-record';
import { wholeBody } from '@/core/http/read-response';
import type { WorkflowStartResponse, WorkflowStartItem, WorkflowStartRequest } from '../model/enrolment';
import type { OutreachPoolMember } from '../model/member';

// Starting a company's outreach, and the user's decisions about its plan. The responses have no `data` wrapper.

type Id = string | number;
const pathOf = (workflow: Id, action: string) =>
  `/mission/workflows/${encodeURIComponent(workflow)}/${action}`;
const stepPathOf = (workflow: Id, step: string, action: string) =>
  pathOf(workflow, `steps/${encodeURIComponent(step)}/${action}`);
/** Finds the result of a decision in the company's plan if the response is lost (`findInPlan`). */
export type PlanOutcome<Data = unknown> = Finding<Data, OutreachPoolMember>;

const readStart = recordWithoutNulls<WorkflowStartResponse>({
  items: listOf(
    recordWithoutNulls<WorkflowStartItem>(
      { company_basic_id: number, ok: flag, error: text, message: text },
      { required: ['company_basic_id'] },
    ),
  ),
  batch_id: text,
});
/** Starts the outreach to companies of a pool. The response has a result for each company. */
export async function batchStartOutreachWorkflow(
  request: WorkflowStartRequest,
  /** Reads the companies of the pool whose outreach was not started yet. */
  readUnstarted: () => Promise<ApiResult<number[]>>,
): Promise<ApiResult<WorkflowStartResponse>> {
  const ids = request.company_basic_ids;
  const response = await sendChange<WorkflowStartResponse, number[]>(
    'POST',
    '/mission/workflows/batch',
    request,
    {
      isCostly: true,
      read: readUnstarted,
      find: (unstarted) =>
        ids.some((id) => unstarted.includes(id))
          ? undefined
          : { items: ids.map((company_basic_id) => ({ company_basic_id, ok: true })) },
    },
  );
  return response.error === undefined ? { ...response, data: readStart(response.data) ?? {} } : response;
}

export const signalOutreachConfirmPlan = (workflow: Id, outcome: PlanOutcome): Promise<ApiResult> =>
  sendChange('POST', pathOf(workflow, 'confirm-plan'), { reason: 'user confirmed plan' }, outcome);
export const signalOutreachConfirmComplete = (workflow: Id, outcome: PlanOutcome): Promise<ApiResult> =>
  sendChange('POST', pathOf(workflow, 'confirm-complete'), { reason: 'user confirmed complete' }, outcome);

interface StepApproval {
  /** The texts as the user sees them, which replace the planned ones. */
  edited_params: Record<string, string> | undefined;
  /** Resumes a paused company first. */
  resume_if_paused: boolean;
  send_immediately: boolean;
}
export const signalOutreachApproveStep = (
  workflow: Id,
  step: string,
  { edited_params, resume_if_paused, send_immediately }: StepApproval,
  outcome: PlanOutcome,
): Promise<ApiResult> => {
  // The service expects flags only if they are set.
  const body = {
    edited_params,
    resume_if_paused: resume_if_paused || undefined,
    send_immediately: send_immediately || undefined,
  };
  return sendChange('POST', stepPathOf(workflow, step, 'approve'), body, outcome);
};
export const signalOutreachRejectStep = (
  workflow: Id,
  step: string,
  reason: string,
  outcome: PlanOutcome,
): Promise<ApiResult> => sendChange('POST', stepPathOf(workflow, step, 'reject'), { reason }, outcome);

interface StepSent {
  executed?: boolean;
  already_done?: boolean;
}
export const signalOutreachSendStepNow = (
  workflow: Id,
  step: string,
  outcome: PlanOutcome<StepSent | null>,
): Promise<ApiResult<StepSent | null>> =>
  sendChange('POST', stepPathOf(workflow, step, 'send-now'), {}, outcome);

interface CardSent {
  promoted_count?: unknown;
  executed?: boolean;
}
export const signalOutreachSendCardNow = (
  workflow: Id,
  step_keys: readonly string[],
  outcome: PlanOutcome<CardSent | null>,
): Promise<ApiResult<CardSent | null>> =>
  sendChange('POST', pathOf(workflow, 'send-now'), { step_keys }, outcome);

export interface StepRetried {
  already_done?: boolean;
  sent?: boolean;
  status?: string;
  message?: string;
}
/** Unlike the others, this response may have a `data` wrapper. An empty one counts as lost. */
const readRetried = (response: ApiResult): ApiResult<StepRetried> =>
  readBody(
    response as ApiResult<StepRetried & { data?: StepRetried | null }>,
    (body) => {
      const result = body.data === undefined ? body : body.data;
      return result && wholeBody(result);
    },
    '重新发送失败',
  );
/** Sends a mail again whose sending has failed. */
export const retryOutreachFailedStep = (
  workflow: Id,
  step: string,
  outcome: PlanOutcome<StepRetried>,
): Promise<ApiResult<StepRetried>> =>
  sendChange('POST', stepPathOf(workflow, step, 'retry'), null, outcome, {
    headers: JSON_TYPE,
    parse: readRetried,
  });
