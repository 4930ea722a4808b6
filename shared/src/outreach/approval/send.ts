import type { ApiResult } from '@/core/http';
import { signalOutreachSendCardNow, signalOutreachSendStepNow } from '../calls/workflows';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { checkKey, explainFailure, findInPlan } from './decide';
import { checkAfter, checkBefore, PASSED, readStepsAfter } from './plan-checks';
import { isSent, isSentOrQueuedNow, stepOf } from './plan-steps';
import { summarizeSendablePendingEmails } from './sendable-mails';

/** Sends approved mails immediately. */

const FAILED = '立即发送失败';

/** Reconstructs the response if all given mails are queued or sent; otherwise undefined. */
function responseIfSent(all: readonly OutreachPlanStep[], keys: readonly string[]) {
  const steps = all.filter(({ step_key }) => step_key && keys.includes(step_key));
  return steps.length === keys.length && steps.every(isSentOrQueuedNow)
    ? { promoted_count: keys.length, executed: steps.some(isSent) }
    : undefined;
}

export async function sendPlanApprovalStepNow(
  card: OutreachPlanCard,
  stepKey: string,
): Promise<ApiResult<{ executed: boolean; alreadyDone: boolean }>> {
  const key = stepKey.trim();
  const step = stepOf(card, key);
  const checked = checkKey(step) ?? (await checkBefore('send', card, [step], [key]));
  if (checked.error !== undefined) return checked;
  const response = await signalOutreachSendStepNow(
    card.workflow_id ?? '',
    key,
    findInPlan(card, (steps) => responseIfSent(steps, [key])),
  );
  if (response.error !== undefined) return explainFailure(response, FAILED);
  const { executed, already_done } = response.data ?? {};
  // A mail that is only queued may have been cancelled meanwhile.
  const effect = executed ? PASSED : await checkAfter('send', card, [step]);
  if (effect.error !== undefined) return effect;
  return { ...response, data: { executed: executed === true, alreadyDone: already_done === true } };
}

/**
 * Sends the next mail to each contact, if it is approved. The request names the mails, since a repeated request would otherwise
 * send the next ones.
 */
export async function sendPlanApprovalCardNow(
  card: OutreachPlanCard,
): Promise<ApiResult<{ promotedCount: number; executed: boolean }>> {
  const { firstStepKeys } = summarizeSendablePendingEmails(card);
  const firsts = firstStepKeys.map((key) => stepOf(card, key));
  const checked = await checkBefore('send', card, firsts, firstStepKeys);
  if (checked.error !== undefined) return checked;
  // Without keys, the service would choose mails that the user has not seen.
  if (!firstStepKeys.length) return { data: { promotedCount: 0, executed: false }, status: 200 };
  const findSent = (steps: readonly OutreachPlanStep[]) => responseIfSent(steps, firstStepKeys);
  const response = await signalOutreachSendCardNow(
    card.workflow_id ?? '',
    firstStepKeys,
    findInPlan(card, findSent),
  );
  if (response.error !== undefined) return explainFailure(response, FAILED);
  let sent = response.data ?? {};
  // A response without a count leaves open whether mails were sent.
  if ((sent.promoted_count ?? null) === null) sent = findSent(await readStepsAfter(card)) ?? sent;
  const { promoted_count, executed } = sent;
  return { ...response, data: { promotedCount: Number(promoted_count) || 0, executed: executed === true } };
}
