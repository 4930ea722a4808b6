import type { FailedResult } from '@/core/http';
import { trimmedText } from '@/platform/read-value';
import { isRecord } from '@/platform/is-record';

/** No mailbox is connected; the user can be offered to connect one. */
export const PAUSED_MAILBOX_SLUG = 'paused_mailbox';
const PAUSE_SLUGS = ['paused_company', 'paused_agent', PAUSED_MAILBOX_SLUG, 'waiting_pool_fill'];

/*
 * The service refuses a decision that is not possible now with `{ code, error: text, details: { error: name, reason, retryable } }`.
 * Each field may be missing.
 */

const WORKFLOW_NOT_READY_CODE = 62054;
const WORKFLOW_NOT_RUNNING_CODE = 62055;
const INSUFFICIENT_POINTS_CODE = 62056;
const APPROVAL_NOT_APPLIED_CODE = 62057;
const APPROVAL_PAUSED_CODE = 62058;
/** The codes of such refusals. Two of them imply the reason. */
const REASON_OF_CODE = new Map<unknown, string | null>([
  [WORKFLOW_NOT_READY_CODE, null],
  [WORKFLOW_NOT_RUNNING_CODE, null],
  [INSUFFICIENT_POINTS_CODE, 'insufficient_points'],
  [APPROVAL_NOT_APPLIED_CODE, 'approval_not_applied'],
  [APPROVAL_PAUSED_CODE, null],
]);

const NOT_READY = '任务还没就绪，请稍后重试';
const ENDED = '任务已结束，请联系运营重启任务';
/** The texts by reason, for refusals without their own. */
const TEXTS = new Map([
  ['insufficient_points', '小鱼干不足，请充值'],
  ['approval_not_applied', '批准尚未生效，请稍后再试'],
  ['paused_company', '该公司触达已暂停，请先恢复后再批准'],
  ['paused_agent', '助手已暂停工作，请先开启助手工作'],
  [PAUSED_MAILBOX_SLUG, '尚未绑定可用发信邮箱，请先绑定发信邮箱'],
  ['waiting_pool_fill', '这家公司还在等待确认入池'],
  ['mission_ended', ENDED],
  ['awaiting_confirmation', '请先确认计划后再批准文案'],
  ['workflow_ended', ENDED],
  ['workflow_state_unknown', '审批系统暂时不可用，请稍后重试'],
]);
/** The names of such refusals, which identify them even without a code. The name is also the reason if there is no other. */
const ERROR_NAMES = [
  'workflow_not_ready',
  'insufficient_points',
  'approval_not_applied',
  'mission_ended',
  'awaiting_confirmation',
  ...PAUSE_SLUGS,
];
/** Reasons that a retry alone cannot remove. */
const NOT_RETRYABLE = ['workflow_ended', 'insufficient_points', 'mission_ended', ...PAUSE_SLUGS];

interface WorkflowNotReadyPayload {
  message: string;
  reason: string | null;
  /** Whether a retry may succeed without any other change. */
  retryable: boolean;
}

/** The result of a decision that is not possible, or not yet. Shown as a warning. */
export interface WorkflowNotReadyError extends FailedResult, Omit<WorkflowNotReadyPayload, 'message'> {
  name: 'WorkflowNotReadyError';
}
export const workflowNotReady = ({
  message,
  ...payload
}: WorkflowNotReadyPayload): WorkflowNotReadyError => ({
  name: 'WorkflowNotReadyError',
  error: message,
  status: 409,
  ...payload,
});
export const isWorkflowNotReadyError = (failure: unknown): failure is WorkflowNotReadyError =>
  isRecord(failure) && failure['name'] === 'WorkflowNotReadyError';

/** Parses the service's reason for a refusal; null for other errors. */
export function parseWorkflowNotReadyPayload(body: unknown): WorkflowNotReadyPayload | null {
  if (!isRecord(body)) return null;
  const { code, error } = body;
  const details = isRecord(body['details']) ? body['details'] : {};
  const errorName = trimmedText(details['error']);
  if (!ERROR_NAMES.includes(errorName) && !REASON_OF_CODE.has(code)) return null;
  const reason = trimmedText(details['reason']) || REASON_OF_CODE.get(code) || errorName || null;
  const { retryable } = details;
  return {
    message: trimmedText(error) || TEXTS.get(reason ?? '') || NOT_READY,
    reason,
    retryable: typeof retryable === 'boolean' ? retryable : !NOT_RETRYABLE.includes(reason ?? ''),
  };
}
