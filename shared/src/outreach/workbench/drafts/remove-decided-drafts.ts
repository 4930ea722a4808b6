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
 * Removes the drafts of steps that were approved or cancelled. Warns the user if that happened without his latest edits: on another
 * device, or by an earlier approval that was reported as failed.
 */
export function removeDecidedDrafts(drafts: StepDrafts, plan: OutreachPlanCard | null | undefined): void {
  const draftKey = draftKeyOf(plan);
  const planDrafts = drafts.plans[draftKey] ?? {};
  const decided = stepsOfPlan(plan).filter(
    (step) => step.status && !isAwaitingApproval(step) && (step.step_key ?? '') in planDrafts,
  );
  if (!decided.length) return;
  const edits = dirtyStepEdits(planDrafts);
  const lacksEdits = (step: OutreachPlanStep) => {
    const { step_key = '' } = step;
    const edit = edits[step_key];
    const isDecidedHere = planDrafts[step_key]?.isDecided;
    if (!edit || isDecidedHere) return false;
    const containsEdit = isApproved(step) && hasSameText(withEdit(step, edit), step);
    return !containsEdit;
  };
  drafts.discard(
    draftKey,
    decided.map(({ step_key = '' }) => step_key),
  );
  if (decided.some(lacksEdits))
    showInTurn({
      type: 'warning',
      text1: `${plan?.company_name ?? ''}的邮件已批准或取消，没有包含你最近的修改`,
      visibilityTime: 5000,
    });
}

/** Removes the drafts of approved or cancelled steps when the plan changes, and when drafts are restored after a restart. */
export function useRemoveDecidedDrafts(plan: OutreachPlanCard | null | undefined): void {
  const store = useStepDrafts();
  const planDrafts = useStore(store, ({ plans }) => plans[draftKeyOf(plan)]);
  useEffect(() => removeDecidedDrafts(store.getState(), plan), [store, planDrafts, plan]);
}
