import { awaitingApprovalSteps, isEmailStep } from '../../approval/plan-steps';
import type { OutreachPlanCard } from '../../model/plan';
import { isPlanApprovalCardPaused } from '../model/pool-status';

/** Whether an approval has effects that the card does not show. Without a step it is for everything on the card. */
export function needsConfirmation(card: OutreachPlanCard, stepKey?: string): boolean {
  // A paused company is resumed first.
  if (isPlanApprovalCardPaused(card)) return true;
  if (stepKey) return false;
  const awaiting = awaitingApprovalSteps(card);
  // A user who clicks "全部批准" below a mail expects to send it, not to end the outreach.
  return awaiting.length > 1 || (card.kind === 'exit' && awaiting.some(isEmailStep));
}
