import type { ApiResult } from '@/core/http';
import { resolveOutcome, readWithRetries } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { getOutreachPoolMemberDetail } from '../calls/members';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { isCancelledPlanStep, isDoneStepStatus, resolveStepStatusTone } from '../model/step-status';
import { WorkflowNotReadyError } from './not-ready';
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
 * have changed since the board was loaded. Plans without a company id cannot be checked.
 */

type Steps = readonly OutreachPlanStep[];

export const isSent = ({ status }: OutreachPlanStep): boolean => isDoneStepStatus(status);
export const isApproved = (step: OutreachPlanStep): boolean =>
  hasStatus(step, 'PENDING') || resolveStepStatusTone(step.status) === 'running' || isSent(step);

const readCompany = (agentId: number, companyId: number) => () =>
  getOutreachPoolMemberDetail(agentId, companyId);

/** For checks before a decision: throws if the state cannot be read, so that nothing is changed. */
async function readStepsOrThrow({ agent_id, company_basic_id }: OutreachPlanCard): Promise<Steps> {
  if (!agent_id || !company_basic_id) return [];
  const response = await readBefore(readCompany(agent_id, company_basic_id));
  if (response.error !== undefined) throw response;
  return stepsOfPlan(response.data.plan);
}

/** For checks after a decision, which cannot be undone: returns no steps on failure instead of throwing. */
export async function readStepsOrNone({ agent_id, company_basic_id }: OutreachPlanCard): Promise<Steps> {
  if (!agent_id || !company_basic_id) return [];
  const response = await readWithRetries(readCompany(agent_id, company_basic_id));
  return response.error === undefined ? stepsOfPlan(response.data.plan) : [];
}

/** The outcome of a decision. If the response was lost, `find` looks for it in the current steps. */
export const resolvePlanOutcome = async <Data>(
  { agent_id, company_basic_id }: OutreachPlanCard,
  response: ApiResult<Data>,
  find: (steps: Steps) => Data | undefined,
): Promise<ApiResult<Data>> =>
  agent_id && company_basic_id
    ? resolveOutcome<Data, OutreachPoolMember>(
        response,
        readCompany(agent_id, company_basic_id),
        ({ plan }) => find(stepsOfPlan(plan)),
      )
    : response;

const completedError = (message: string) =>
  new WorkflowNotReadyError({ message, reason: 'step_over', retryable: false });

/**
 * Throws if a step was completed or cancelled, since the service would still accept a decision about it. Returns the
 * given steps with their current state.
 */
export async function assertNotCompleted(
  card: OutreachPlanCard,
  steps: Steps,
  { allowSent = false } = {},
): Promise<{ step: OutreachPlanStep; current: OutreachPlanStep }[]> {
  const latest = await readStepsOrThrow(card);
  return steps.flatMap((step) => {
    const current = latest.find(({ step_key }) => step_key === step.step_key);
    if (!current) return [];
    if (isCancelledPlanStep(current)) throw completedError('该步骤已取消');
    if (isSent(current) && !allowSent) throw completedError('该步骤已执行，无法再更改');
    return [{ step, current }];
  });
}

/** Ending a plan cancels all its mails. Throws if one of them was approved on another device meanwhile. */
export async function assertNoneNewlyApproved(card: OutreachPlanCard): Promise<void> {
  const latest = await readStepsOrThrow(card);
  const displayed = [...(card.steps ?? []), ...(card.all_steps ?? [])].filter(isAwaitingApproval);
  const isNewlyApproved = (step: OutreachPlanStep) =>
    hasStatus(step, 'PENDING') && displayed.some(({ step_key }) => step_key === step.step_key);
  if (latest.some(isNewlyApproved))
    throw new WorkflowNotReadyError({
      message: '有邮件刚刚被批准，结束触达会取消发送，请看过后再确认',
      reason: 'approved_since',
      retryable: true,
    });
}

/**
 * Throws if a mail's text or recipient has changed since it was displayed. Mails already sent may be "sent" again; the
 * service then reports them as done.
 */
export async function assertUnchanged(
  card: OutreachPlanCard,
  steps: Steps,
  { isSending = false } = {},
): Promise<void> {
  const latest = await assertNotCompleted(card, steps, { allowSent: isSending });
  const changed = latest.filter(
    ({ step, current }) =>
      !isSent(current) && (!hasSameText(step, current) || hasOtherRecipient(recipientOf(step), current)),
  );
  if (!changed.length) return;
  if (!isSending && changed.some(({ current }) => isApproved(current)))
    throw completedError('邮件已批准，将按现在显示的内容发送');
  const verb = isSending ? '发送' : '批准';
  throw new WorkflowNotReadyError({
    message: `小助手刚改写了邮件，还没有${verb}，请看过新内容后再${verb}`,
    reason: 'rewritten',
    retryable: true,
  });
}
