import type { ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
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
  readableText,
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

export async function readSteps({ agent_id, company_basic_id }: OutreachPlanCard): Promise<Steps> {
  if (!agent_id || !company_basic_id) return [];
  const { data } = await getOutreachPoolMemberDetail(agent_id, company_basic_id);
  return stepsOfPlan((data as OutreachPoolMember | undefined)?.plan);
}

/** What came of a decision. Where its answer was lost, `find` looks for it in the steps as they stand now. */
export const outcomeIn = async <Data>(
  { agent_id, company_basic_id }: OutreachPlanCard,
  answer: ApiResult<Data>,
  find: (steps: Steps) => Data | undefined,
): Promise<ApiResult<Data>> =>
  agent_id && company_basic_id
    ? outcomeOf<Data, OutreachPoolMember>(
        answer,
        () => getOutreachPoolMemberDetail(agent_id, company_basic_id),
        ({ plan }) => find(stepsOfPlan(plan)),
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
  const latest = await readSteps(card);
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
  const latest = await readSteps(card);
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

/** New texts that were told of. Whoever approves again means them. */
const told = new Set<string>();

/** The assistant may have rewritten a mail, or chosen somebody else for it: nothing goes out that the user has not seen. */
export async function mustBeAsRead(card: OutreachPlanCard, steps: Steps): Promise<void> {
  const changed = (await mustNotBeOver(card, steps)).filter(
    ({ step, now }) => !hasSameText(step, now) || isForAnother(recipientOf(step), now),
  );
  // On a phone, say: that text goes out, and nothing waits for the user any more.
  if (changed.some(({ now }) => isApproved(now))) throw over('邮件已批准，将按现在显示的内容发送');
  const rewritten = changed.map(({ now }) =>
    [card.workflow_id, now.step_key, recipientOf(now), readableText(now)].join(' '),
  );
  if (rewritten.every((text) => told.has(text))) return;
  for (const text of rewritten) told.add(text);
  throw new WorkflowNotReadyError({
    message: '小助手刚改写了邮件，还没有批准，请看过新内容后再批准',
    reason: 'rewritten',
    retryable: true,
  });
}
