import { useEffect } from 'react';
import { useStore } from 'zustand';
import { showInTurn } from '@/platform/toast';
import { isApproved, isAwaitingApproval, stepsOfPlan } from '../../approval/plan-steps';
import { hasSameText } from '../../approval/step-changes';
import { withEdit } from '../../approval/step-edit';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import { dirtyStepEdits } from './edits';
import { draftKeyOf, type StepDrafts } from './step-drafts';
import { useStepDrafts } from './StepDraftsProvider';

/**
 * Removes the drafts of steps that no longer await approval. Tells the user if one of them was decided without his edits: on
 * another device, or by a request of which he was told that it had failed.
 */
export function settleDrafts(drafts: StepDrafts, plan: OutreachPlanCard | null | undefined): void {
  const draftKey = draftKeyOf(plan);
  const planDrafts = drafts.plans[draftKey] ?? {};
  const decided = stepsOfPlan(plan).filter(
    (step) => step.status && !isAwaitingApproval(step) && (step.step_key ?? '') in planDrafts,
  );
  if (!decided.length) return;
  const edits = dirtyStepEdits(planDrafts);
  const wasDecidedWithoutEdits = (step: OutreachPlanStep) => {
    const { step_key = '' } = step;
    const edit = edits[step_key];
    const wasDecidedHere = planDrafts[step_key]?.isDecided;
    if (!edit || wasDecidedHere) return false;
    return !isApproved(step) || !hasSameText(withEdit(step, edit), step);
  };
  drafts.discard(
    draftKey,
    decided.map(({ step_key = '' }) => step_key),
  );
  if (decided.some(wasDecidedWithoutEdits))
    showInTurn({
      type: 'warning',
      text1: `${plan?.company_name ?? ''}的邮件已批准或取消，没有包含你最近的修改`,
      visibilityTime: 5000,
    });
}

export function useSettledDrafts(plan: OutreachPlanCard | null | undefined): void {
  const store = useStepDrafts();
  const planDrafts = useStore(store, ({ plans }) => plans[draftKeyOf(plan)]);
  useEffect(() => settleDrafts(store.getState(), plan), [store, planDrafts, plan]);
}
