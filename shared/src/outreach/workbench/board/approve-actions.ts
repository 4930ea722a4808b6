import { showGlobalToast } from '@/design/theme';
import { approvePlanApprovalCard, approvePlanApprovalStep } from '../../approval/approve';
import { awaitingApprovalSteps, isConfirmedAsWhole, stepOf } from '../../approval/plan-steps';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { approvalOf, completeDrafts, findUnfinished } from '../drafts/edits';
import { draftKeyOf } from '../drafts/step-drafts';
import { busyKeys } from './busy-key';
import { runAction } from './run-action';
import type { Board } from './state';

interface ApproveOptions {
  /** Resumes a paused company first. */
  resume: boolean;
  sendImmediately: boolean;
}
export interface CardApproval extends ApproveOptions {
  edits: StepEdits;
  immediateStepKeys: string[];
}
export interface StepApproval extends ApproveOptions {
  edit: StepEdits[string] | undefined;
}
/** The message after an approval, by the card's kind. */
const SUCCESS_TEXTS: Partial<Record<string, string>> = {
  plan: '计划已确认，请继续批准邮件',
  exit: '已确认结束',
};

/** Repeats an approval with the card's current mails and ticks for immediate sending: the user may have changed them. */
function retryApproval(
  { getProps }: Board,
  card: OutreachPlanCard,
  steps: readonly OutreachPlanStep[],
  approve: (latest: ReturnType<typeof approvalOf>) => unknown,
): void {
  const { plans, pictureUploads } = getProps().readDrafts();
  const draftKey = draftKeyOf(card);
  const drafts = completeDrafts(plans[draftKey], card);
  const unfinished = findUnfinished(steps, drafts, pictureUploads[draftKey]);
  if (unfinished) showGlobalToast(unfinished.text, 'warning');
  else approve(approvalOf(card, drafts));
}

/** Prevents the notice that these mails were approved or cancelled without the user's edits. */
export function markDecided(
  { getProps }: Board,
  card: OutreachPlanCard,
  steps: readonly OutreachPlanStep[],
): void {
  const { plans, change } = getProps().readDrafts();
  const draftKey = draftKeyOf(card);
  for (const { step_key = '' } of steps)
    if (plans[draftKey]?.[step_key]) change(draftKey, step_key, { isDecided: true });
}

/**
 * Approves everything on a card. `openBoard` is the board that is open when a callback runs: it may have replaced `board`
 * meanwhile.
 */
export function approveCard(board: Board, card: OutreachPlanCard, approval: CardApproval): Promise<boolean> {
  const { edits, immediateStepKeys, resume, sendImmediately } = approval;
  const steps = isConfirmedAsWhole(card) ? [] : awaitingApprovalSteps(card);
  return runAction(board, {
    key: busyKeys.approveCard(card),
    call: () =>
      approvePlanApprovalCard(card, edits, { immediateStepKeys, sendImmediately, resumeIfPaused: resume }),
    successText: SUCCESS_TEXTS[card.kind ?? ''] ?? '已批准全部步骤',
    onDone: (openBoard) => markDecided(openBoard, card, steps),
    onRetry: (openBoard) =>
      retryApproval(openBoard, card, steps, (latest) =>
        approveCard(openBoard, card, { ...approval, ...latest }),
      ),
    fallback: '批准失败',
    mailboxAgentId: card.agent_id,
  });
}

export function approveStep(
  board: Board,
  card: OutreachPlanCard,
  stepKey: string,
  { edit, resume, sendImmediately }: StepApproval,
): Promise<boolean> {
  const step = stepOf(card, stepKey);
  const confirmPlan = (openBoard: Board) =>
    approveCard(openBoard, card, { edits: {}, immediateStepKeys: [], sendImmediately: false, resume });
  return runAction(board, {
    key: busyKeys.approveStep(card, stepKey),
    call: () => approvePlanApprovalStep(card, step, edit, { sendImmediately, resumeIfPaused: resume }),
    successText: sendImmediately ? '已批准并触发立即发送' : '已批准该步骤',
    onDone: (openBoard) => markDecided(openBoard, card, [step]),
    onRetry: (openBoard) =>
      retryApproval(openBoard, card, [step], ({ edits, immediateStepKeys }) =>
        approveStep(openBoard, card, stepKey, {
          resume,
          edit: edits[stepKey],
          // For a paused company, the user chose this in the dialog, not on the card.
          sendImmediately: resume ? sendImmediately : immediateStepKeys.includes(stepKey),
        }),
      ),
    fallback: '批准失败',
    mailboxAgentId: card.agent_id,
    refusalButton:
      card.kind === 'plan'
        ? { reason: 'awaiting_confirmation', label: '确认计划', run: confirmPlan }
        : undefined,
  });
}
