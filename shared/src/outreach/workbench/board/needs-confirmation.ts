import { shouldConfirmApproveAll } from '../../approval/approve-all';
import { awaitingApprovalSteps, isAwaitingApproval, isEmailStep, stepOf } from '../../approval/plan-steps';
import type { OutreachPlanCard } from '../../model/plan';
import { isPlanApprovalCardPaused } from '../model/pool-status';

/** Whether an approval has effects that the card does not show. Without a step it is for everything on the card. */
export function needsConfirmation(card: OutreachPlanCard, stepKey?: string): boolean {
  // A paused company is resumed first.
  const isPaused = isPlanApprovalCardPaused(card);
  if (stepKey) return isPaused && isAwaitingApproval(stepOf(card, stepKey));
  if (isPaused) return true;
  const awaiting = awaitingApprovalSteps(card);
  // A user who clicks "全部批准" below a mail expects to send it, not to end the outreach.
  return shouldConfirmApproveAll(awaiting.length) || (card.kind === 'exit' && awaiting.some(isEmailStep));
}
