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
  isOut,
  mustBeAsRead,
  mustHaveNoneApprovedSince,
  mustNotBeOver,
  outcomeIn,
  readStepsAfter,
} from './plan-now';
import { awaitingApprovalSteps, hasSameText, selectImmediateFirstStepKeys, stepOf } from './plan-steps';
import { summarizeSendablePendingEmails } from './send-now';
import { buildEditedParams, isEmptied, withEditedParams, type PlanStepEdit } from './step-edit';

/**
 * The user's decisions about a plan. They throw: a `WorkflowNotReadyError` is shown as a warning (with the offer to bind a
 * mailbox when its reason is "paused_mailbox"), any other error as an error. A failed answer that is thrown itself comes from a
 * reading before the decision, which then was not taken. The board is not read again here.
 */

interface ApproveOptions {
  resumeIfPaused?: boolean;
  sendImmediately?: boolean;
  /** Whose plan it is: there a lost answer is looked up. */
  card?: OutreachPlanCard;
}

const failed = (answer: FailedResult, fallback: string): Error => new Error(reasonOf(answer, fallback));

function dataOf<Data>(answer: ApiResult<Data>, fallback: string): Data {
  if (answer.error === undefined) return answer.data;
  const notReady = parseWorkflowNotReadyPayload(answer.data);
  throw notReady ? new WorkflowNotReadyError(notReady) : failed(answer, fallback);
}
/** The refusal of a later part, with what was done before it: that stays done, and mails may be out. */
function refusedAfter(done: string, refusal: unknown): unknown {
  if (!(refusal instanceof Error)) return refusal;
  const message = `${done}：${refusal.message}`;
  return refusal instanceof WorkflowNotReadyError
    ? new WorkflowNotReadyError({ message, reason: refusal.reason, retryable: refusal.retryable })
    : new Error(message);
}
function keyOf(key: string | undefined): string {
  const trimmed = key?.trim();
  if (!trimmed) throw new Error('缺少步骤标识');
  return trimmed;
}
function mustHaveText(step: OutreachPlanStep, edit: PlanStepEdit | undefined): void {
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
  mustHaveText(step, edit);
  if (options.card) await mustBeAsRead(options.card, [step]);
  await approveStep(workflowId, step, edit, options);
}

/** One whose answer was lost is looked up: nobody is to approve the next mail in its place by trying again. */
async function approveStep(
  workflowId: string,
  step: OutreachPlanStep,
  edit: PlanStepEdit | undefined,
  { resumeIfPaused = false, sendImmediately = false, card = {} }: ApproveOptions,
): Promise<void> {
  const key = keyOf(step.step_key);
  const edited_params = buildEditedParams(step, edit);
  const answer = await signalOutreachApproveStep(workflowId, key, {
    ...(edited_params ? { edited_params } : {}),
    resume_if_paused: resumeIfPaused,
    send_immediately: sendImmediately,
  });
  // Another device may have approved the mail without these changes.
  const written = withEditedParams(step, edited_params);
  const outcome = await outcomeIn(card, answer, (steps) =>
    steps.find(
      (now) => now.step_key === key && isApproved(now) && (!edited_params || hasSameText(written, now)),
    ),
  );
  dataOf(outcome, '批准步骤失败');
}

/** The answer as it would have been, when all of these mails are on their way or out. */
function sentBy(all: readonly OutreachPlanStep[], keys: readonly string[]) {
  const steps = all.filter(({ step_key }) => step_key && keys.includes(step_key));
  return keys.length &&
    steps.length === keys.length &&
    steps.every((step) => step.send_immediately || isOut(step))
    ? { step_keys: keys, promoted_count: keys.length, executed: steps.some(isOut) }
    : undefined;
}

/** @param card the plan as the user has seen it: a mail that was rewritten or cancelled since is not sent */
export async function sendPlanApprovalStepNow(
  workflowId: string,
  stepKey: string,
  card: OutreachPlanCard = {},
): Promise<{ executed: boolean; alreadyDone: boolean }> {
  const key = keyOf(stepKey);
  await mustBeAsRead(card, [stepOf(card, key)], { isSending: true });
  const answer = await signalOutreachSendStepNow(workflowId, key);
  const sent = dataOf(await outcomeIn(card, answer, (steps) => sentBy(steps, [key])), '立即发送失败');
  return { executed: sent?.executed === true, alreadyDone: sent?.already_done === true };
}

/** @param card whose plan it is: a mail that is out by now is not told as cancelled */
export async function cancelPlanApprovalStep(
  workflowId: string,
  stepKey: string,
  reason = 'user cancelled step from product UI',
  card: OutreachPlanCard = {},
): Promise<void> {
  const key = keyOf(stepKey);
  await mustNotBeOver(card, [{ step_key: key }]);
  const answer = await signalOutreachRejectStep(workflowId, key, reason);
  const outcome = await outcomeIn(card, answer, (steps) =>
    steps.find((now) => now.step_key === key && isCancelledPlanStep(now)),
  );
  dataOf(outcome, '取消步骤失败');
}

interface CardSentNow {
  workflowId: string;
  stepKeys: string[];
  promotedCount: number;
  executed: boolean;
}
/** Sends the first approved mail to each person. They are named: pressed again, it would send them the next one. */
export async function sendPlanApprovalCardNow(card: OutreachPlanCard): Promise<CardSentNow> {
  const { workflow_id = '' } = card;
  const { firstStepKeys } = summarizeSendablePendingEmails(card);
  const firsts = firstStepKeys.map((key) => stepOf(card, key));
  await mustBeAsRead(card, firsts, { isSending: true });
  const answer = await signalOutreachSendCardNow(workflow_id, { step_keys: firstStepKeys });
  const find = (steps: readonly OutreachPlanStep[]) => sentBy(steps, firstStepKeys);
  const told = dataOf(await outcomeIn(card, answer, find), '立即发送失败') ?? {};
  // An answer without a count says nothing of mails that have gone out.
  const isCounted = (told.promoted_count ?? null) !== null;
  const sent: typeof told = (isCounted ? null : find(await readStepsAfter(card))) ?? told;
  return {
    workflowId: String(sent.workflow_id ?? workflow_id),
    stepKeys: Array.isArray(sent.step_keys) ? sent.step_keys.map(String).filter(Boolean) : [],
    promotedCount: Number(sent.promoted_count) || 0,
    executed: sent.executed === true,
  };
}

/** Confirms a plan, or its end. Confirming alone does not resume a paused company. */
async function confirmWhole(card: OutreachPlanCard, resumes: boolean): Promise<void> {
  const { kind, workflow_id = '', agent_id = 0, company_basic_id = 0 } = card;
  const isEnd = kind === 'exit';
  if (isEnd) await mustHaveNoneApprovedSince(card);
  if (resumes) {
    const resumed = await resumeOutreachPoolMember(agent_id, company_basic_id);
    if (resumed.error !== undefined) throw resumed;
  }
  const answer = await (isEnd ? signalOutreachConfirmComplete : signalOutreachConfirmPlan)(workflow_id);
  if (answer.error === undefined) return;
  const refusal = failed(answer, isEnd ? '确认结束失败' : '批准计划失败');
  throw resumes ? refusedAfter('已恢复触达，但没有批准', refusal) : refusal;
}

/**
 * Confirms a plan or an end, or approves every step that waits: one after the other, until one is refused. Those before it
 * stay approved.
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
  if (kind === 'plan' || kind === 'exit') return confirmWhole(card, resumeIfPaused === true);
  const awaiting = awaitingApprovalSteps(card);
  const steps = (awaiting.length || !step_key ? awaiting : [{ step_key }]).filter((step) => step.step_key);
  if (!steps.length) throw new Error('没有可批准的步骤');
  const editOf = ({ step_key: key = '' }: OutreachPlanStep) => edits[key];
  // An emptied text is found before anything has gone out.
  for (const step of steps) mustHaveText(step, editOf(step));
  await mustBeAsRead(card, steps);
  const atOnce = new Set([
    ...immediateStepKeys,
    ...(sendImmediately ? selectImmediateFirstStepKeys(awaiting) : []),
  ]);
  for (const [approved, step] of steps.entries())
    try {
      await approveStep(workflow_id, step, editOf(step), {
        ...(resumeIfPaused ? { resumeIfPaused } : {}),
        card,
        sendImmediately: atOnce.has(step.step_key?.trim() ?? ''),
      });
    } catch (refusal) {
      throw approved ? refusedAfter(`已批准 ${approved} 个步骤，其余未批准`, refusal) : refusal;
    }
}
