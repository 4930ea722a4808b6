import type { ApiResult } from '@/core/http';
import { resolveOutcome, readWithRetries } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { getOutreachPoolMemberDetail, hasReplied, REPLIED_SINCE } from '../calls/members';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { isCancelledPlanStep, isDoneStepStatus, resolveStepStatusTone } from '../model/step-status';
import { workflowNotReady, type WorkflowNotReadyError } from './not-ready';
import {
  hasSameText,
  hasStatus,
  isAwaitingApproval,
  hasOtherRecipient,
  recipientOf,
  stepsOfPlan,
} from './plan-steps';

/**
 * Checks against the plan's current state at the service, which another window, the assistant or an earlier request may
 * have changed since the board was loaded. A failed check means that nothing may be changed.
 */

type Steps = readonly OutreachPlanStep[];

export const isSent = ({ status }: OutreachPlanStep): boolean => isDoneStepStatus(status);
export const isApproved = (step: OutreachPlanStep): boolean =>
  hasStatus(step, 'PENDING') || resolveStepStatusTone(step.status) === 'running' || isSent(step);

const PASSED = { data: undefined, status: 200 };

const readPlan = async ({
  agent_id,
  company_basic_id,
}: OutreachPlanCard): Promise<ApiResult<OutreachPoolMember>> =>
  agent_id && company_basic_id
    ? getOutreachPoolMemberDetail(agent_id, company_basic_id)
    : { error: '缺少公司标识', status: 400 };

async function readSteps(
  card: OutreachPlanCard,
  readFrom: typeof readBefore | typeof readWithRetries,
): Promise<ApiResult<Steps>> {
  const response = await readFrom(() => readPlan(card));
  return response.error === undefined ? { ...response, data: stepsOfPlan(response.data.plan) } : response;
}

/** The steps after a decision; none if they cannot be read. */
export async function readStepsAfter(card: OutreachPlanCard): Promise<Steps> {
  const response = await readSteps(card, readWithRetries);
  return response.error === undefined ? response.data : [];
}

/** The outcome of a decision. If the response was lost, `find` looks for it in the current steps. */
export const resolvePlanOutcome = <Data>(
  card: OutreachPlanCard,
  response: ApiResult<Data>,
  find: (steps: Steps) => Data | undefined,
): Promise<ApiResult<Data>> =>
  resolveOutcome<Data, OutreachPoolMember>(
    response,
    () => readPlan(card),
    ({ plan }) => find(stepsOfPlan(plan)),
  );

const stepOver = (message: string): WorkflowNotReadyError =>
  workflowNotReady({ message, reason: 'step_over', retryable: false });
const CANCELLED = stepOver('该步骤已取消');
const SENT = stepOver('该步骤已执行，无法再更改');

type Pairs = readonly { step: OutreachPlanStep; current: OutreachPlanStep }[];
/** The given steps with their current state. */
const pairSteps = (steps: Steps, latest: Steps): Pairs =>
  steps.flatMap((step) => {
    const current = latest.find(({ step_key }) => step_key === step.step_key);
    return current ? [{ step, current }] : [];
  });
/** The service would still accept a decision about a completed or cancelled step. */
const checkOpen = (pairs: Pairs, { allowSent = false } = {}): ApiResult => {
  if (pairs.some(({ current }) => isCancelledPlanStep(current))) return CANCELLED;
  return !allowSent && pairs.some(({ current }) => isSent(current)) ? SENT : PASSED;
};

/** Fails if a step was completed or cancelled. */
export async function checkNotCompleted(card: OutreachPlanCard, steps: Steps): Promise<ApiResult> {
  const latest = await readSteps(card, readBefore);
  return latest.error === undefined ? checkOpen(pairSteps(steps, latest.data)) : latest;
}

/**
 * The service accepts a decision without effect if the mail was cancelled, or sent, while the request was under way. Fails if
 * that has happened to one of the steps.
 */
export async function checkTookEffect(
  card: OutreachPlanCard,
  steps: Steps,
  decision: 'approve' | 'cancel' = 'approve',
): Promise<ApiResult> {
  const isOver = decision === 'cancel' ? isSent : isCancelledPlanStep;
  const current = await readStepsAfter(card);
  const over = steps.filter(({ step_key }) =>
    current.some((step) => step.step_key === step_key && isOver(step)),
  );
  if (!over.length) return PASSED;
  if (decision === 'cancel') return SENT;
  const approvedCount = steps.length - over.length;
  return approvedCount ? stepOver(`已批准 ${approvedCount} 个步骤，其余已取消`) : CANCELLED;
}

/** Ending a plan cancels all its mails. Fails if one of them was approved on another device meanwhile. */
export async function checkNoneNewlyApproved(card: OutreachPlanCard): Promise<ApiResult> {
  const latest = await readSteps(card, readBefore);
  if (latest.error !== undefined) return latest;
  const displayed = [...(card.steps ?? []), ...(card.all_steps ?? [])].filter(isAwaitingApproval);
  const isNewlyApproved = (step: OutreachPlanStep) =>
    hasStatus(step, 'PENDING') && displayed.some(({ step_key }) => step_key === step.step_key);
  return latest.data.some(isNewlyApproved)
    ? workflowNotReady({
        message: '有邮件刚刚被批准，结束触达会取消发送，请看过后再确认',
        reason: 'approved_since',
        retryable: true,
      })
    : PASSED;
}

/**
 * Fails if a mail's text or recipient has changed since it was displayed, or if the customer has replied, since a card with
 * a reply offers no mails. Mails already sent may be "sent" again; the service then reports them as done.
 */
export async function checkUnchanged(
  card: OutreachPlanCard,
  steps: Steps,
  { isSending = false } = {},
): Promise<ApiResult> {
  const latest = await readBefore(() => readPlan(card));
  if (latest.error !== undefined) return latest;
  if (hasReplied(latest.data)) return REPLIED_SINCE;
  const pairs = pairSteps(steps, stepsOfPlan(latest.data.plan));
  const open = checkOpen(pairs, { allowSent: isSending });
  if (open.error !== undefined) return open;
  const changed = pairs.filter(
    ({ step, current }) =>
      !isSent(current) &&
      (hasSameText(step, current) === false || hasOtherRecipient(recipientOf(step), current)),
  );
  if (!changed.length) return PASSED;
  if (!isSending && changed.some(({ current }) => isApproved(current)))
    return stepOver('邮件已批准，将按现在显示的内容发送');
  const verb = isSending ? '发送' : '批准';
  return workflowNotReady({
    message: `小助手刚改写了邮件，还没有${verb}，请看过新内容后再${verb}`,
    reason: 'rewritten',
    retryable: true,
  });
}
