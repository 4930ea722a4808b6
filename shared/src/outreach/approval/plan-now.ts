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
  isForAnother,
  recipientOf,
  stepsOfPlan,
} from './plan-steps';

/**
 * How a plan stands at the service by now: another window, the assistant or a decision whose answer was lost may have changed
 * it since the board was read. Of a card that does not name its company nothing is known.
 */

type Steps = readonly OutreachPlanStep[];

export const isOut = ({ status }: OutreachPlanStep): boolean => isDoneStepStatus(status);
export const isApproved = (step: OutreachPlanStep): boolean =>
  hasStatus(step, 'PENDING') || resolveStepStatusTone(step.status) === 'running' || isOut(step);

const readCompany = (agentId: number, companyId: number) => () =>
  getOutreachPoolMemberDetail(agentId, companyId);

/** For the checks before a decision: throws the failed answer, so that the decision is not taken. */
async function readLatestSteps({ agent_id, company_basic_id }: OutreachPlanCard): Promise<Steps> {
  if (!agent_id || !company_basic_id) return [];
  const now = await readBefore(readCompany(agent_id, company_basic_id));
  if (now.error !== undefined) throw now;
  return stepsOfPlan(now.data.plan);
}

/** After a decision: it has been taken, so a failed reading gives no steps instead of an error. */
export async function readStepsAfter({ agent_id, company_basic_id }: OutreachPlanCard): Promise<Steps> {
  if (!agent_id || !company_basic_id) return [];
  const now = await readWithRetries(readCompany(agent_id, company_basic_id));
  return now.error === undefined ? stepsOfPlan(now.data.plan) : [];
}

/** What came of a decision. Where its answer was lost, `find` looks for it in the steps as they stand now. */
export const outcomeIn = async <Data>(
  { agent_id, company_basic_id }: OutreachPlanCard,
  answer: ApiResult<Data>,
  find: (steps: Steps) => Data | undefined,
): Promise<ApiResult<Data>> =>
  agent_id && company_basic_id
    ? resolveOutcome<Data, OutreachPoolMember>(answer, readCompany(agent_id, company_basic_id), ({ plan }) =>
        find(stepsOfPlan(plan)),
      )
    : answer;

const over = (message: string) =>
  new WorkflowNotReadyError({ message, reason: 'step_over', retryable: false });

/** The steps as they stand by now, each beside the one that is shown. The service takes a decision about one that is over, too. */
export async function mustNotBeOver(
  card: OutreachPlanCard,
  steps: Steps,
  { mayBeOut = false } = {},
): Promise<{ step: OutreachPlanStep; now: OutreachPlanStep }[]> {
  const latest = await readLatestSteps(card);
  return steps.flatMap((step) => {
    const now = latest.find(({ step_key }) => step_key === step.step_key);
    if (!now) return [];
    if (isCancelledPlanStep(now)) throw over('该步骤已取消');
    if (isOut(now) && !mayBeOut) throw over('该步骤已执行，无法再更改');
    return [{ step, now }];
  });
}

/** The end of a plan cancels all its mails: not one that a phone has approved since the card was drawn. */
export async function mustHaveNoneApprovedSince(card: OutreachPlanCard): Promise<void> {
  const latest = await readLatestSteps(card);
  const shown = [...(card.steps ?? []), ...(card.all_steps ?? [])].filter(isAwaitingApproval);
  const isNew = (now: OutreachPlanStep) =>
    hasStatus(now, 'PENDING') && shown.some(({ step_key }) => step_key === now.step_key);
  if (latest.some(isNew))
    throw new WorkflowNotReadyError({
      message: '有邮件刚刚被批准，结束触达会取消发送，请看过后再确认',
      reason: 'approved_since',
      retryable: true,
    });
}

/**
 * Refuses mails whose text or recipient has changed since the card was drawn. Mails that are already out may be sent "again":
 * the service then answers that this is done.
 */
export async function mustBeAsRead(
  card: OutreachPlanCard,
  steps: Steps,
  { isSending = false } = {},
): Promise<void> {
  const latest = await mustNotBeOver(card, steps, { mayBeOut: isSending });
  const changed = latest.filter(
    ({ step, now }) => !isOut(now) && (!hasSameText(step, now) || isForAnother(recipientOf(step), now)),
  );
  if (!changed.length) return;
  if (!isSending && changed.some(({ now }) => isApproved(now)))
    throw over('邮件已批准，将按现在显示的内容发送');
  const verb = isSending ? '发送' : '批准';
  throw new WorkflowNotReadyError({
    message: `小助手刚改写了邮件，还没有${verb}，请看过新内容后再${verb}`,
    reason: 'rewritten',
    retryable: true,
  });
}
