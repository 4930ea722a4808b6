import { buildApproveAllConfirm, shouldConfirmApproveAll } from '../../approval/approve-all';
import { awaitingApprovalSteps, isEmailStep, stepOf } from '../../approval/plan-steps';
import type { OutreachPlanCard } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import type { BoardDialog } from './dialog';

export type ApproveDialog = Extract<BoardDialog, { kind: 'approve' }>;
/** The result of an approve button: a confirmation dialog, or the approval itself. Null: nothing to approve. */
export type ApprovalStart = { confirm: ApproveDialog } | { immediate: { resume: boolean } } | null;

const RESUME_TITLE = '恢复触达并批准';

export function resolveApproveAll(
  card: OutreachPlanCard,
  edits: StepEdits,
  immediateStepKeys: string[],
): ApprovalStart {
  const awaiting = awaitingApprovalSteps(card);
  const copy = buildApproveAllConfirm({ steps: awaiting, timezone: card.timezone ?? null });
  if (!copy) return null;
  const dialog = { kind: 'approve', card, edits, immediateStepKeys, sendImmediately: false } as const;
  if (isPlanApprovalCardPaused(card))
    return { confirm: { ...dialog, copy: { ...copy, title: RESUME_TITLE }, resume: true } };
  // A user who clicks "全部批准" below a mail expects to send it, not to end the outreach.
  const endsMails = card.kind === 'exit' && awaiting.some(isEmailStep);
  return endsMails || shouldConfirmApproveAll(awaiting.length)
    ? { confirm: { ...dialog, copy, resume: false } }
    : { immediate: { resume: false } };
}

export function resolveApproveStep(
  card: OutreachPlanCard,
  stepKey: string,
  edits: StepEdits,
  sendImmediately: boolean,
): ApprovalStart {
  if (!isPlanApprovalCardPaused(card)) return { immediate: { resume: false } };
  const copy = buildApproveAllConfirm({
    steps: [stepOf(card, stepKey)],
    timezone: card.timezone ?? null,
  });
  if (!copy) return { immediate: { resume: true } };
  const edit = edits[stepKey];
  return {
    confirm: {
      kind: 'approve',
      card,
      copy: { ...copy, title: RESUME_TITLE },
      edits: edit ? { [stepKey]: edit } : {},
      // The dialog starts with the row's checkbox state and has its own from there on.
      immediateStepKeys: [],
      sendImmediately,
      resume: true,
      stepKey,
    },
  };
}
