import { reasonOf } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import { resumeOutreachPoolMember } from '../calls/members';
import {
  signalOutreachApproveStep,
  signalOutreachConfirmComplete,
  signalOutreachConfirmPlan,
  signalOutreachRejectStep,
  signalOutreachSendCardNow,
  signalOutreachSendStepNow,
} from '../calls/workflows';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { isCancelledPlanStep } from '../model/step-status';
import { parseWorkflowNotReadyPayload, WorkflowNotReadyError } from './not-ready';
import {
  isApproved,
  isSent,
  assertUnchanged,
  assertNoneNewlyApproved,
  assertNotCompleted,
  resolvePlanOutcome,
  readStepsOrNone,
} from './plan-checks';
import { awaitingApprovalSteps, hasSameText, selectImmediateFirstStepKeys, stepOf } from './plan-steps';
import { summarizeSendablePendingEmails } from './send-now';
import { buildEditedParams, isEmptied, withEditedParams, type PlanStepEdit } from './step-edit';

/**
 * The user's decisions about a plan. They throw a `WorkflowNotReadyError`, shown as a warning (with an offer to connect a
 * mailbox for the reason "paused_mailbox"), or another error. If the current state could not be read, the failed
 * `ApiResult` itself is thrown and nothing was changed. The caller reloads the board.
 */

interface ApproveOptions {
  resumeIfPaused?: boolean;
  sendImmediately?: boolean;
  /** The plan, to look up the outcome if the response is lost. */
  card?: OutreachPlanCard;
}

const failed = (response: FailedResult, fallback: string): Error => new Error(reasonOf(response, fallback));

function dataOf<Data>(response: ApiResult<Data>, fallback: string): Data {
  if (response.error === undefined) return response.data;
  const notReady = parseWorkflowNotReadyPayload(response.data);
  throw notReady ? new WorkflowNotReadyError(notReady) : failed(response, fallback);
}
/** Adds to an error what was completed before it, since mails may have been sent already. */
function withProgress(completedText: string, error: unknown): unknown {
  if (!(error instanceof Error)) return error;
  const message = `${completedText}：${error.message}`;
  return error instanceof WorkflowNotReadyError
    ? new WorkflowNotReadyError({ message, reason: error.reason, retryable: error.retryable })
    : new Error(message);
}
function keyOf(key: string | undefined): string {
  const trimmed = key?.trim();
  if (!trimmed) throw new Error('缺少步骤标识');
  return trimmed;
}
function assertHasText(step: OutreachPlanStep, edit: PlanStepEdit | undefined): void {
  if (isEmptied(step, edit))
    throw new WorkflowNotReadyError({
      message: '正文是空的，请填写后再批准',
      reason: 'empty_text',
      retryable: false,
    });
}

export async function approvePlanApprovalStep(
  workflowId: string,
  step: OutreachPlanStep,
  edit?: PlanStepEdit,
  options: ApproveOptions = {},
): Promise<void> {
  keyOf(step.step_key);
  assertHasText(step, edit);
  if (options.card) await assertUnchanged(options.card, [step]);
  await approveStep(workflowId, step, edit, options);
}

/** Looks up the outcome if the response is lost, since a retry would approve the next mail instead. */
async function approveStep(
  workflowId: string,
  step: OutreachPlanStep,
  edit: PlanStepEdit | undefined,
  { resumeIfPaused = false, sendImmediately = false, card = {} }: ApproveOptions,
): Promise<void> {
  const key = keyOf(step.step_key);
  const edited_params = buildEditedParams(step, edit);
  const response = await signalOutreachApproveStep(workflowId, key, {
    ...(edited_params ? { edited_params } : {}),
    resume_if_paused: resumeIfPaused,
    send_immediately: sendImmediately,
  });
  // Another device may have approved the mail without these edits.
  const editedStep = withEditedParams(step, edited_params);
  const outcome = await resolvePlanOutcome(card, response, (steps) =>
    steps.find(
      (current) =>
        current.step_key === key &&
        isApproved(current) &&
        (!edited_params || hasSameText(editedStep, current)),
    ),
  );
  dataOf(outcome, '批准步骤失败');
}

/** Reconstructs the response if all given mails are queued or sent; otherwise undefined. */
function sentBy(all: readonly OutreachPlanStep[], keys: readonly string[]) {
  const steps = all.filter(({ step_key }) => step_key && keys.includes(step_key));
  return keys.length &&
    steps.length === keys.length &&
    steps.every((step) => step.send_immediately || isSent(step))
    ? { step_keys: keys, promoted_count: keys.length, executed: steps.some(isSent) }
    : undefined;
}

/** @param card the plan as displayed; a mail that has changed since is not sent */
export async function sendPlanApprovalStepNow(
  workflowId: string,
  stepKey: string,
  card: OutreachPlanCard = {},
): Promise<{ executed: boolean; alreadyDone: boolean }> {
  const key = keyOf(stepKey);
  await assertUnchanged(card, [stepOf(card, key)], { isSending: true });
  const response = await signalOutreachSendStepNow(workflowId, key);
  const sent = dataOf(
    await resolvePlanOutcome(card, response, (steps) => sentBy(steps, [key])),
    '立即发送失败',
  );
  return { executed: sent?.executed === true, alreadyDone: sent?.already_done === true };
}

/** @param card the mail's plan; a mail already sent is not reported as cancelled */
export async function cancelPlanApprovalStep(
  workflowId: string,
  stepKey: string,
  reason = 'user cancelled step from product UI',
  card: OutreachPlanCard = {},
): Promise<void> {
  const key = keyOf(stepKey);
  await assertNotCompleted(card, [{ step_key: key }]);
  const response = await signalOutreachRejectStep(workflowId, key, reason);
  const outcome = await resolvePlanOutcome(card, response, (steps) =>
    steps.find((current) => current.step_key === key && isCancelledPlanStep(current)),
  );
  dataOf(outcome, '取消步骤失败');
}

interface CardSentNow {
  workflowId: string;
  stepKeys: string[];
  promotedCount: number;
  executed: boolean;
}
/**
 * Sends the first approved mail to each contact. The request names the mails, since a repeated request would otherwise
 * send the next ones.
 */
export async function sendPlanApprovalCardNow(card: OutreachPlanCard): Promise<CardSentNow> {
  const { workflow_id = '' } = card;
  const { firstStepKeys } = summarizeSendablePendingEmails(card);
  const firsts = firstStepKeys.map((key) => stepOf(card, key));
  await assertUnchanged(card, firsts, { isSending: true });
  const response = await signalOutreachSendCardNow(workflow_id, { step_keys: firstStepKeys });
  const findSent = (steps: readonly OutreachPlanStep[]) => sentBy(steps, firstStepKeys);
  const data = dataOf(await resolvePlanOutcome(card, response, findSent), '立即发送失败') ?? {};
  // A response without a count leaves open whether mails were sent.
  const isCounted = (data.promoted_count ?? null) !== null;
  const sent: typeof data = (isCounted ? null : findSent(await readStepsOrNone(card))) ?? data;
  return {
    workflowId: String(sent.workflow_id ?? workflow_id),
    stepKeys: Array.isArray(sent.step_keys) ? sent.step_keys.map(String).filter(Boolean) : [],
    promotedCount: Number(sent.promoted_count) || 0,
    executed: sent.executed === true,
  };
}

/** Confirms a plan or exit. The confirmation itself does not resume a paused company. */
async function confirmPlan(card: OutreachPlanCard, resumesFirst: boolean): Promise<void> {
  const { kind, workflow_id = '', agent_id = 0, company_basic_id = 0 } = card;
  const isEnd = kind === 'exit';
  if (isEnd) await assertNoneNewlyApproved(card);
  if (resumesFirst) {
    const resumed = await resumeOutreachPoolMember(agent_id, company_basic_id);
    if (resumed.error !== undefined) throw resumed;
  }
  const response = await (isEnd ? signalOutreachConfirmComplete : signalOutreachConfirmPlan)(workflow_id);
  if (response.error === undefined) return;
  const error = failed(response, isEnd ? '确认结束失败' : '批准计划失败');
  throw resumesFirst ? withProgress('已恢复触达，但没有批准', error) : error;
}

/**
 * Confirms a plan or exit, or approves all pending steps one by one until one is refused. Steps approved before that stay
 * approved.
 */
export async function approvePlanApprovalCard(
  card: OutreachPlanCard,
  edits: Partial<Record<string, PlanStepEdit>> = {},
  {
    immediateStepKeys = [],
    sendImmediately,
    resumeIfPaused,
  }: ApproveOptions & { immediateStepKeys?: readonly string[] } = {},
): Promise<void> {
  const { kind, workflow_id = '', step_key } = card;
  if (kind === 'plan' || kind === 'exit') return confirmPlan(card, resumeIfPaused === true);
  const awaiting = awaitingApprovalSteps(card);
  const steps = (awaiting.length || !step_key ? awaiting : [{ step_key }]).filter((step) => step.step_key);
  if (!steps.length) throw new Error('没有可批准的步骤');
  const editOf = ({ step_key: key = '' }: OutreachPlanStep) => edits[key];
  // Checked before anything is sent.
  for (const step of steps) assertHasText(step, editOf(step));
  await assertUnchanged(card, steps);
  const immediateKeys = new Set([
    ...immediateStepKeys,
    ...(sendImmediately ? selectImmediateFirstStepKeys(awaiting) : []),
  ]);
  for (const [approved, step] of steps.entries())
    try {
      await approveStep(workflow_id, step, editOf(step), {
        ...(resumeIfPaused ? { resumeIfPaused } : {}),
        card,
        sendImmediately: immediateKeys.has(step.step_key?.trim() ?? ''),
      });
    } catch (error) {
      throw approved ? withProgress(`已批准 ${approved} 个步骤，其余未批准`, error) : error;
    }
}
