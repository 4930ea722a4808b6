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
import { parseWorkflowNotReadyPayload, workflowNotReady } from './not-ready';
import {
  checkNoneNewlyApproved,
  checkNotCompleted,
  checkTookEffect,
  checkUnchanged,
  isApproved,
  isSent,
  readStepsAfter,
  resolvePlanOutcome,
} from './plan-checks';
import { awaitingApprovalSteps, hasSameText, selectImmediateFirstStepKeys, stepOf } from './plan-steps';
import { summarizeSendablePendingEmails } from './send-now';
import { buildEditedParams, isEmptied, withEdit, type PlanStepEdit } from './step-edit';

/**
 * The user's decisions about a plan, given as displayed: a mail that has changed since is neither approved nor sent. Some
 * failures are a `WorkflowNotReadyError`, shown as a warning (with an offer to connect a mailbox for the reason
 * "paused_mailbox"). The caller reloads the board.
 */

interface ApproveOptions {
  resumeIfPaused?: boolean;
  sendImmediately?: boolean;
}
const DONE: ApiResult = { data: undefined, status: 200 };

/** A failure that is shown with exactly this text. */
const failure = (text: string): FailedResult => ({ error: text, status: 409 });

function withReason<Data>(response: ApiResult<Data>, fallback: string): ApiResult<Data> {
  if (response.error === undefined) return response;
  const notReady = parseWorkflowNotReadyPayload(response.data);
  return notReady ? workflowNotReady(notReady) : failure(reasonOf(response, fallback));
}
/** Adds to a failure what was completed before it, since mails may have been sent already. */
const withProgress = (completedText: string, failed: FailedResult): FailedResult => ({
  ...failed,
  error: `${completedText}：${failed.error}`,
});

const checkKey = ({ step_key }: OutreachPlanStep): FailedResult | null =>
  step_key?.trim() ? null : failure('缺少步骤标识');
const checkText = (step: OutreachPlanStep, edit: PlanStepEdit | undefined): FailedResult | null =>
  isEmptied(step, edit)
    ? workflowNotReady({
        message: '正文是空的，请填写后再批准',
        reason: 'empty_text',
        retryable: false,
      })
    : null;

export async function approvePlanApprovalStep(
  card: OutreachPlanCard,
  step: OutreachPlanStep,
  edit?: PlanStepEdit,
  options: ApproveOptions = {},
): Promise<ApiResult> {
  const invalid = checkKey(step) ?? checkText(step, edit);
  if (invalid) return invalid;
  const checked = await checkUnchanged(card, [step]);
  if (checked.error !== undefined) return checked;
  const approved = await approveStep(card, step, edit, options);
  return approved.error === undefined ? checkTookEffect(card, [step]) : approved;
}

/** Whether a mail is queued for immediate sending, or sent. */
const isSentNow = (step: OutreachPlanStep): boolean => step.send_immediately === true || isSent(step);

/** Looks up the outcome if the response is lost, since a retry would approve the next mail instead. */
async function approveStep(
  card: OutreachPlanCard,
  step: OutreachPlanStep,
  edit: PlanStepEdit | undefined,
  { resumeIfPaused = false, sendImmediately = false }: ApproveOptions,
): Promise<ApiResult> {
  const key = step.step_key?.trim() ?? '';
  const edited_params = buildEditedParams(step, edit);
  const response = await signalOutreachApproveStep(card.workflow_id ?? '', key, {
    ...(edited_params ? { edited_params } : {}),
    resume_if_paused: resumeIfPaused,
    send_immediately: sendImmediately,
  });
  const approved = withEdit(step, edit);
  // Another device may have approved the mail with another text, or for its planned time.
  const hasApprovedText = (current: OutreachPlanStep) => hasSameText(approved, current) ?? !edited_params;
  const isAsWished = (current: OutreachPlanStep) =>
    isApproved(current) && hasApprovedText(current) && (!sendImmediately || isSentNow(current));
  const outcome = await resolvePlanOutcome(card, response, (steps) =>
    steps.find((current) => current.step_key === key && isAsWished(current)),
  );
  return withReason(outcome, '批准步骤失败');
}

/** Reconstructs the response if all given mails are queued or sent; otherwise undefined. */
function sentBy(all: readonly OutreachPlanStep[], keys: readonly string[]) {
  const steps = all.filter(({ step_key }) => step_key && keys.includes(step_key));
  return keys.length && steps.length === keys.length && steps.every(isSentNow)
    ? { step_keys: keys, promoted_count: keys.length, executed: steps.some(isSent) }
    : undefined;
}

export async function sendPlanApprovalStepNow(
  card: OutreachPlanCard,
  stepKey: string,
): Promise<ApiResult<{ executed: boolean; alreadyDone: boolean }>> {
  const step = stepOf(card, stepKey.trim());
  const checked = checkKey(step) ?? (await checkUnchanged(card, [step], { isSending: true }));
  if (checked.error !== undefined) return checked;
  const key = stepKey.trim();
  const response = await signalOutreachSendStepNow(card.workflow_id ?? '', key);
  const outcome = withReason(
    await resolvePlanOutcome(card, response, (steps) => sentBy(steps, [key])),
    '立即发送失败',
  );
  if (outcome.error !== undefined) return outcome;
  const { executed, already_done } = outcome.data ?? {};
  const effect = executed ? DONE : await checkTookEffect(card, [step]);
  if (effect.error !== undefined) return effect;
  return { ...outcome, data: { executed: executed === true, alreadyDone: already_done === true } };
}

export async function cancelPlanApprovalStep(
  card: OutreachPlanCard,
  stepKey: string,
  reason = 'user cancelled step from product UI',
): Promise<ApiResult> {
  const key = stepKey.trim();
  const checked = checkKey({ step_key: key }) ?? (await checkNotCompleted(card, [{ step_key: key }]));
  if (checked.error !== undefined) return checked;
  const response = await signalOutreachRejectStep(card.workflow_id ?? '', key, reason);
  const outcome = await resolvePlanOutcome(card, response, (steps) =>
    steps.find((current) => current.step_key === key && isCancelledPlanStep(current)),
  );
  return outcome.error === undefined
    ? checkTookEffect(card, [{ step_key: key }], 'cancel')
    : withReason(outcome, '取消步骤失败');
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
export async function sendPlanApprovalCardNow(card: OutreachPlanCard): Promise<ApiResult<CardSentNow>> {
  const { workflow_id = '' } = card;
  const { firstStepKeys } = summarizeSendablePendingEmails(card);
  const firsts = firstStepKeys.map((key) => stepOf(card, key));
  const checked = await checkUnchanged(card, firsts, { isSending: true });
  if (checked.error !== undefined) return checked;
  const response = await signalOutreachSendCardNow(workflow_id, { step_keys: firstStepKeys });
  const findSent = (steps: readonly OutreachPlanStep[]) => sentBy(steps, firstStepKeys);
  const outcome = withReason(await resolvePlanOutcome(card, response, findSent), '立即发送失败');
  if (outcome.error !== undefined) return outcome;
  const data = outcome.data ?? {};
  // A response without a count leaves open whether mails were sent.
  const isCounted = (data.promoted_count ?? null) !== null;
  const sent: typeof data = (isCounted ? null : findSent(await readStepsAfter(card))) ?? data;
  return {
    ...outcome,
    data: {
      workflowId: String(sent.workflow_id ?? workflow_id),
      stepKeys: Array.isArray(sent.step_keys) ? sent.step_keys.map(String).filter(Boolean) : [],
      promotedCount: Number(sent.promoted_count) || 0,
      executed: sent.executed === true,
    },
  };
}

/** Confirms a plan or exit. The confirmation itself does not resume a paused company. */
async function confirmPlan(card: OutreachPlanCard, resumesFirst: boolean): Promise<ApiResult> {
  const { kind, workflow_id = '', agent_id = 0, company_basic_id = 0 } = card;
  const isEnd = kind === 'exit';
  const checked = isEnd ? await checkNoneNewlyApproved(card) : DONE;
  if (checked.error !== undefined) return checked;
  const resumed = resumesFirst ? await resumeOutreachPoolMember(agent_id, company_basic_id) : DONE;
  if (resumed.error !== undefined) return resumed;
  const response = await (isEnd ? signalOutreachConfirmComplete : signalOutreachConfirmPlan)(workflow_id);
  if (response.error === undefined) return response;
  const failed = failure(reasonOf(response, isEnd ? '确认结束失败' : '批准计划失败'));
  return resumesFirst ? withProgress('已恢复触达，但没有批准', failed) : failed;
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
    sendImmediately = false,
    resumeIfPaused = false,
  }: ApproveOptions & { immediateStepKeys?: readonly string[] } = {},
): Promise<ApiResult> {
  const { kind, step_key } = card;
  if (kind === 'plan' || kind === 'exit') return confirmPlan(card, resumeIfPaused);
  const awaiting = awaitingApprovalSteps(card);
  const steps = (awaiting.length || !step_key ? awaiting : [{ step_key }]).filter((step) => step.step_key);
  if (!steps.length) return failure('没有可批准的步骤');
  const editOf = ({ step_key: key = '' }: OutreachPlanStep) => edits[key];
  // Checked before anything is sent.
  const emptied = steps.flatMap((step) => checkText(step, editOf(step)) ?? [])[0];
  const checked = emptied ?? (await checkUnchanged(card, steps));
  if (checked.error !== undefined) return checked;
  const immediateKeys = new Set([
    ...immediateStepKeys,
    ...(sendImmediately ? selectImmediateFirstStepKeys(awaiting) : []),
  ]);
  for (const [approvedCount, step] of steps.entries()) {
    const response = await approveStep(card, step, editOf(step), {
      resumeIfPaused,
      sendImmediately: immediateKeys.has(step.step_key?.trim() ?? ''),
    });
    if (response.error !== undefined)
      return approvedCount ? withProgress(`已批准 ${approvedCount} 个步骤，其余未批准`, response) : response;
  }
  return checkTookEffect(card, steps);
}
