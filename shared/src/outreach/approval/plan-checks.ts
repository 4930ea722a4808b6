import type { ApiResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { readBeforeAction } from '@/core/http/read-before-action';
import { getOutreachPoolMemberDetail, hasReplied, REPLIED_SINCE } from '../calls/members';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { isCancelledPlanStep, resolveStepStatusLabel, resolveStepStatusTone } from '../model/step-status';
import { workflowNotReady, type WorkflowNotReadyError } from './not-ready';
import {
  hasEarlierMail,
  hasStarted,
  isApproved,
  isAwaitingApproval,
  isAwaitingSending,
  isSent,
  isUnsent,
  listedSteps,
  stepsOfPlan,
} from './plan-steps';
import { hasChanged } from './step-changes';

/**
 * Checks against the plan's current state at the service, which another window, the assistant or an earlier request may
 * have changed since the board was loaded.
 */

/** What the user decides about steps. "send": immediately, after an earlier approval. */
export type Decision = 'approve' | 'send' | 'cancel';
type Steps = readonly OutreachPlanStep[];

export const PASSED: ApiResult = { data: undefined, status: 200 };
const stepOver = (message: string): WorkflowNotReadyError =>
  workflowNotReady({ message, reason: 'step_over', retryable: false });
const CANCELLED = '该步骤已取消';
const STARTED = '该步骤已执行，无法再更改';

export const readPlan = async ({
  agent_id,
  company_basic_id,
}: OutreachPlanCard): Promise<ApiResult<OutreachPoolMember>> =>
  agent_id && company_basic_id
    ? getOutreachPoolMemberDetail(agent_id, company_basic_id)
    : { error: '缺少公司标识', status: 400 };

/** The steps after a decision; none if they cannot be read. */
export async function readStepsAfter(card: OutreachPlanCard): Promise<Steps> {
  const response = await readWithRetries(() => readPlan(card));
  return response.error === undefined ? stepsOfPlan(response.data.plan) : [];
}

/** Why a step can no longer be decided on; undefined if it can. */
function overTextOf(
  decision: Decision,
  displayed: OutreachPlanStep,
  current: OutreachPlanStep,
): string | undefined {
  // Cancelled, skipped or failed.
  if (resolveStepStatusTone(current.status) === 'skipped')
    return `该步骤${resolveStepStatusLabel(current.status)}`;
  // A mail may be "sent" again; the service then reports it as done.
  if (decision === 'send') return undefined;
  if (hasStarted(current)) return STARTED;
  if (isApproved(current) && hasChanged(displayed, current)) return '邮件已批准，将按现在显示的内容发送';
  return undefined;
}

/**
 * Fails if the decision would come too late, if the user has not seen what it is about (a reply, or a changed mail), or if a mail
 * sent immediately would overtake an earlier one. The decision must not be sent then.
 * @param steps as displayed. A cancellation needs only their keys: it is also meant for a changed text.
 */
export async function checkBefore(
  decision: Decision,
  card: OutreachPlanCard,
  steps: Steps,
  immediateKeys: readonly string[],
): Promise<ApiResult> {
  const latest = await readBeforeAction(() => readPlan(card));
  if (latest.error !== undefined) return latest;
  if (decision !== 'cancel' && hasReplied(latest.data)) return REPLIED_SINCE;
  const plan = stepsOfPlan(latest.data.plan);
  const pairs = steps.flatMap((displayed) => {
    const current = plan.find(({ step_key }) => step_key === displayed.step_key);
    return current ? [{ displayed, current }] : [];
  });
  const verb = decision === 'send' ? '发送' : '批准';
  const [over] = pairs.flatMap(({ displayed, current }) => overTextOf(decision, displayed, current) ?? []);
  if (over) {
    const isOpen = decision === 'send' ? isAwaitingSending : isAwaitingApproval;
    return stepOver(pairs.some(({ current }) => isOpen(current)) ? `${over}，其余还没有${verb}` : over);
  }
  const isImmediate = ({ step_key = '' }: OutreachPlanStep) => immediateKeys.includes(step_key);
  const others = plan.filter((step) => !isSent(step) && !isImmediate(step));
  if (plan.some((step) => isImmediate(step) && isUnsent(step) && hasEarlierMail(step, others)))
    return workflowNotReady({
      message: `没有${verb}：同一收件人的上一封邮件还没有发出，请先发送或取消那一封`,
      reason: 'overtakes',
      retryable: false,
    });
  // The user has decided by the time of the last mail to the same person.
  const hasLeftSince = (step: OutreachPlanStep) =>
    isSent(step) && stepsOfPlan(card).some((one) => one.step_key === step.step_key && !isSent(one));
  const newlySent = plan.filter(hasLeftSince);
  if (plan.some((step) => isImmediate(step) && isUnsent(step) && hasEarlierMail(step, newlySent)))
    return workflowNotReady({
      message: `没有${verb}：同一收件人刚收到一封邮件，请看过后再${verb}`,
      reason: 'sent_since',
      retryable: true,
    });
  const isRewritten = pairs.some(
    ({ displayed, current }) => !hasStarted(current) && hasChanged(displayed, current),
  );
  if (!isRewritten) return PASSED;
  return workflowNotReady({
    message: `小助手刚改写了邮件，还没有${verb}，请看过新内容后再${verb}`,
    reason: 'rewritten',
    retryable: true,
  });
}

/**
 * Fails if the decision had no effect, because a mail was cancelled, or sent, while the request was under way. The service
 * accepts it all the same.
 */
export async function checkAfter(
  decision: Decision,
  card: OutreachPlanCard,
  steps: Steps,
): Promise<ApiResult> {
  const isOver = decision === 'cancel' ? hasStarted : isCancelledPlanStep;
  const current = await readStepsAfter(card);
  const over = steps.filter(({ step_key }) =>
    current.some((step) => step.step_key === step_key && isOver(step)),
  );
  if (!over.length) return PASSED;
  if (decision === 'cancel') return stepOver(STARTED);
  const approvedCount = steps.length - over.length;
  return stepOver(approvedCount ? `已批准 ${approvedCount} 个步骤，其余已取消` : CANCELLED);
}

/** Ending a plan cancels all its mails. Fails if one of them was approved on another device meanwhile. */
export async function checkNoneNewlyApproved(card: OutreachPlanCard): Promise<ApiResult> {
  const latest = await readBeforeAction(() => readPlan(card));
  if (latest.error !== undefined) return latest;
  const displayed = listedSteps(card).filter(isAwaitingApproval);
  const isNewlyApproved = (step: OutreachPlanStep) =>
    isAwaitingSending(step) && displayed.some(({ step_key }) => step_key === step.step_key);
  return stepsOfPlan(latest.data.plan).some(isNewlyApproved)
    ? workflowNotReady({
        message: '有邮件刚刚被批准，结束触达会取消发送，请看过后再确认',
        reason: 'approved_since',
        retryable: true,
      })
    : PASSED;
}
