import type { ApiResult, FailedResult } from '@/core/http';
import { signalOutreachApproveStep } from '../calls/workflows';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { confirmPlan } from './confirm-plan';
import { checkKey, decide, explainFailure, failure, findInPlan } from './decide';
import { workflowNotReady } from './not-ready';
import { PASSED } from './plan-checks';
import {
  awaitingApprovalSteps,
  isApproved,
  isConfirmedAsWhole,
  isSentOrQueuedNow,
  selectImmediateFirstStepKeys,
  stepsOfPlan,
} from './plan-steps';
import { hasSameText } from './step-changes';
import { buildEditedParams, isEmptied, withEdit, type PlanStepEdit } from './step-edit';

interface ApproveOptions {
  /** Resumes the outreach if the company is paused. */
  resumeIfPaused?: boolean;
  /** Of several mails, only the first one per contact is sent immediately. */
  sendImmediately?: boolean;
}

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
  const approve = () => approveStep(card, step, edit, options);
  const immediateKeys = options.sendImmediately && step.step_key ? [step.step_key] : [];
  return checkKey(step) ?? checkText(step, edit) ?? decide('approve', card, [step], approve, immediateKeys);
}

async function approveStep(
  card: OutreachPlanCard,
  step: OutreachPlanStep,
  edit: PlanStepEdit | undefined,
  { resumeIfPaused = false, sendImmediately = false }: ApproveOptions,
): Promise<ApiResult> {
  const key = step.step_key?.trim() ?? '';
  const edited_params = buildEditedParams(step, edit);
  const approved = withEdit(step, edit);
  // Without the full texts, only an unedited mail counts as unchanged.
  const hasApprovedText = (current: OutreachPlanStep) => hasSameText(approved, current) ?? !edited_params;
  // Another device may have approved the mail with another text, or for its planned time.
  const isThisApproval = (current: OutreachPlanStep) =>
    isApproved(current) && hasApprovedText(current) && (!sendImmediately || isSentOrQueuedNow(current));
  const outcome = findInPlan(card, (steps) =>
    steps.find((current) => current.step_key === key && isThisApproval(current)),
  );
  const response = await signalOutreachApproveStep(
    card.workflow_id ?? '',
    key,
    { edited_params, resume_if_paused: resumeIfPaused, send_immediately: sendImmediately },
    outcome,
  );
  return response.error === undefined ? response : explainFailure(response, '批准步骤失败');
}

/** The card's pending steps. Some cards name their step instead of listing it. */
function stepsToApprove(card: OutreachPlanCard): OutreachPlanStep[] {
  const awaiting = awaitingApprovalSteps(card);
  if (awaiting.length) return awaiting.filter(({ step_key }) => step_key);
  return card.step_key ? [{ step_key: card.step_key }] : [];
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
  if (isConfirmedAsWhole(card)) return confirmPlan(card, resumeIfPaused);
  const steps = stepsToApprove(card);
  if (!steps.length) return failure('没有可批准的步骤');
  const editOf = ({ step_key: key = '' }: OutreachPlanStep) => edits[key];
  const emptied = steps.map((step) => checkText(step, editOf(step))).find((refusal) => refusal !== null);
  if (emptied) return emptied;
  const immediateKeys = new Set([
    ...immediateStepKeys,
    ...(sendImmediately ? selectImmediateFirstStepKeys(card.steps ?? [], stepsOfPlan(card)) : []),
  ]);
  const approve = async (): Promise<ApiResult> => {
    for (const [approvedCount, step] of steps.entries()) {
      const response = await approveStep(card, step, editOf(step), {
        resumeIfPaused,
        sendImmediately: immediateKeys.has(step.step_key?.trim() ?? ''),
      });
      if (response.error === undefined) continue;
      // The user must know that mails may have been sent already.
      const progress = approvedCount ? `已批准 ${approvedCount} 个步骤，其余未批准：` : '';
      return { ...response, error: progress + response.error };
    }
    return PASSED;
  };
  return decide('approve', card, steps, approve, [...immediateKeys]);
}
