import { reasonOf } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import type { PlanOutcome } from '../calls/workflows';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { parseWorkflowNotReadyPayload, workflowNotReady } from './not-ready';
import { checkAfter, checkBefore, readPlan, type Decision } from './plan-checks';
import { stepsOfPlan } from './plan-steps';

// What all decisions about a plan have in common. The caller reloads the board.

/** A failure with a text for the user. Status 409 (conflict) makes the notice show exactly this text. */
export const failure = (text: string): FailedResult => ({ error: text, status: 409 });

export const checkKey = ({ step_key }: OutreachPlanStep): FailedResult | null =>
  step_key?.trim() ? null : failure('缺少步骤标识');

/** Sends a decision if it is possible and the user has seen the steps as they are now, and checks that it took effect. */
export async function decide(
  decision: Decision,
  card: OutreachPlanCard,
  displayedSteps: readonly OutreachPlanStep[],
  send: () => Promise<ApiResult>,
  /** The mails that are sent immediately. */
  immediateKeys: readonly string[] = [],
): Promise<ApiResult> {
  const checked = await checkBefore(decision, card, displayedSteps, immediateKeys);
  if (checked.error !== undefined) return checked;
  const response = await send();
  return response.error === undefined ? checkAfter(decision, card, displayedSteps) : response;
}

/**
 * Tells from the plan's current steps whether a decision took effect although its response was lost. If that were reported as a
 * failure, the user would try again, which could affect the next mail.
 */
export const findInPlan = <Data>(
  card: OutreachPlanCard,
  find: (steps: readonly OutreachPlanStep[]) => Data | undefined,
): PlanOutcome<Data> => ({
  isCostly: true,
  read: () => readPlan(card),
  find: ({ plan }) => find(stepsOfPlan(plan)),
});

/** The failure to show: a warning if the service gave a known reason for its refusal. */
export function explainFailure(response: FailedResult, fallback: string): FailedResult {
  const notReady = parseWorkflowNotReadyPayload(response.data);
  return notReady ? workflowNotReady(notReady) : failure(reasonOf(response, fallback));
}
