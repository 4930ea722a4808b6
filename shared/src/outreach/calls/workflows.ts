import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import { flag, listOf, number, recordWithoutNulls, text } from '@/core/http/read-record';
import type { WorkflowStartResponse, WorkflowStartItem, WorkflowStartRequest } from '../model/enrolment';

/** The user's decisions about a company's plan. The responses have no `data` wrapper. */

type Id = string | number;
const pathOf = (workflow: Id, action: string) =>
  `/mission/workflows/${encodeURIComponent(workflow)}/${action}`;
const stepPathOf = (workflow: Id, step: string, action: string) =>
  pathOf(workflow, `steps/${encodeURIComponent(step)}/${action}`);
const post = <Data = unknown>(path: string, body: object): Promise<ApiResult<Data>> =>
  apiCall(path, jsonRequest('POST', body));

interface ResumeOption {
  /** Resumes a paused company first. */
  resume_if_paused?: boolean;
}
const resumeField = ({ resume_if_paused }: ResumeOption) => (resume_if_paused ? { resume_if_paused } : {});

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
): Promise<ApiResult<WorkflowStartResponse>> {
  const response = await post('/mission/workflows/batch', request);
  return response.error === undefined ? { ...response, data: readStart(response.data) ?? {} } : response;
}

export const signalOutreachConfirmPlan = (workflow: Id, reason = ''): Promise<ApiResult> =>
  post(pathOf(workflow, 'confirm-plan'), { reason: reason.trim() || 'user confirmed plan' });
export const signalOutreachConfirmComplete = (workflow: Id, reason = ''): Promise<ApiResult> =>
  post(pathOf(workflow, 'confirm-complete'), { reason: reason.trim() || 'user confirmed complete' });

interface StepApproval extends ResumeOption {
  /** Edited texts, which replace the planned ones. */
  edited_params?: Record<string, string>;
  send_immediately?: boolean;
}
export const signalOutreachApproveStep = (
  workflow: Id,
  step: string,
  { edited_params, send_immediately, ...paused }: StepApproval = {},
): Promise<ApiResult> =>
  post(stepPathOf(workflow, step, 'approve'), {
    ...(edited_params ? { edited_params } : {}),
    ...resumeField(paused),
    ...(send_immediately ? { send_immediately } : {}),
  });
export const signalOutreachRejectStep = (workflow: Id, step: string, reason = ''): Promise<ApiResult> =>
  post(stepPathOf(workflow, step, 'reject'), { reason: reason.trim() || 'user cancelled step' });

export const signalOutreachSendStepNow = (
  workflow: Id,
  step: string,
  options: ResumeOption = {},
): Promise<ApiResult<{ executed?: boolean; already_done?: boolean } | null>> =>
  post(stepPathOf(workflow, step, 'send-now'), resumeField(options));

interface CardSent {
  promoted_count?: unknown;
  executed?: boolean;
}
export const signalOutreachSendCardNow = (
  workflow: Id,
  { step_keys, ...options }: ResumeOption & { step_keys?: readonly string[] } = {},
): Promise<ApiResult<CardSent | null>> =>
  post(pathOf(workflow, 'send-now'), {
    ...(step_keys?.length ? { step_keys } : {}),
    ...resumeField(options),
  });

/** Retries a failed step. */
export const retryOutreachFailedStep = (workflow: Id, step: string): Promise<ApiResult> =>
  apiCall(stepPathOf(workflow, step, 'retry'), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
  });
