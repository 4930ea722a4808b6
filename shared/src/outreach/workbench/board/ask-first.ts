import { buildApproveAllConfirm, shouldConfirmApproveAll } from '../../approval/approve-all';
import { awaitingApprovalSteps, isEmailStep, stepOf } from '../../approval/plan-steps';
import type { OutreachPlanCard } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import type { BoardDialog } from './dialog';

export type ApproveDialog = Extract<BoardDialog, { kind: 'approve' }>;
/** What a press on a button of approval leads to: a question, or the deed at once. */
export type BeforeApproval = { ask: ApproveDialog } | { atOnce: { resume: boolean } } | null;

/** A plan or an end is confirmed as a whole: no mail goes out with that. */
export const isConfirmedAsWhole = ({ kind }: OutreachPlanCard): boolean => kind === 'plan' || kind === 'exit';

const RESUME_TITLE = '恢复触达并批准';

export function beforeApproveAll(
  card: OutreachPlanCard,
  edits: StepEdits,
  immediateStepKeys: string[],
): BeforeApproval {
  const awaiting = awaitingApprovalSteps(card);
  const copy = buildApproveAllConfirm({ steps: awaiting, timezone: card.timezone ?? null });
  if (!copy) return null;
  const ask = { kind: 'approve', card, edits, immediateStepKeys, sendImmediately: false } as const;
  if (isPlanApprovalCardPaused(card))
    return { ask: { ...ask, copy: { ...copy, title: RESUME_TITLE }, resume: true } };
  // Who presses "全部批准" below a mail means to send it, not to end everything.
  const endsMails = card.kind === 'exit' && awaiting.some(isEmailStep);
  return endsMails || shouldConfirmApproveAll(awaiting.length)
    ? { ask: { ...ask, copy, resume: false } }
    : { atOnce: { resume: false } };
}

export function beforeApproveStep(
  card: OutreachPlanCard,
  stepKey: string,
  edits: StepEdits,
  sendImmediately: boolean,
): BeforeApproval {
  if (!isPlanApprovalCardPaused(card)) return { atOnce: { resume: false } };
  const copy = buildApproveAllConfirm({
    steps: [stepOf(card, stepKey)],
    timezone: card.timezone ?? null,
  });
  if (!copy) return { atOnce: { resume: true } };
  const edit = edits[stepKey];
  return {
    ask: {
      kind: 'approve',
      card,
      copy: { ...copy, title: RESUME_TITLE },
      edits: edit ? { [stepKey]: edit } : {},
      // The question begins with what was ticked in the row; from there on its own answer counts.
      immediateStepKeys: [],
      sendImmediately,
      resume: true,
      stepKey,
    },
  };
}
