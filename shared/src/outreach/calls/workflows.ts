import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import type { WorkflowStartAnswer, WorkflowStartRequest } from '../enrolment/types';

/** Starts the outreach to companies of a pool. What became of each stands in the answer. */
export const batchStartOutreachWorkflow = (
  request: WorkflowStartRequest,
): Promise<ApiResult<WorkflowStartAnswer>> =>
  apiCall('/mission/workflows/batch', jsonRequest('POST', request));

/** Tries a step again that has failed. */
export const retryOutreachFailedStep = (workflowId: string | number, stepKey: string): Promise<ApiResult> =>
  apiCall(`/mission/workflows/${encodeURIComponent(workflowId)}/steps/${encodeURIComponent(stepKey)}/retry`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
  });
