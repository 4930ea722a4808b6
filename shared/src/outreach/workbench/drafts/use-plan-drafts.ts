import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isAwaitingApproval } from '../../approval/plan-steps';
import type { OutreachPlanCard } from '../../model/plan';
import { workflowOf, type PlanDrafts, type StepDraft } from './step-drafts';
import { useStepDrafts } from './StepDraftsProvider';

const NONE: PlanDrafts = {};

/** What the user has begun with a plan. Steps that wait no longer are decided: their drafts go. */
export function usePlanDrafts(plan: OutreachPlanCard | null | undefined) {
  const store = useStepDrafts();
  const workflow = workflowOf(plan);
  const drafts = useStore(store, ({ plans }) => plans[workflow] ?? NONE);
  useEffect(() => {
    const decided = [...(plan?.steps ?? []), ...(plan?.all_steps ?? [])].flatMap((step) =>
      step.step_key && step.step_key in drafts && !isAwaitingApproval(step) ? [step.step_key] : [],
    );
    if (decided.length) store.getState().forget(workflow, decided);
  }, [plan, drafts, store, workflow]);
  return {
    drafts,
    change: (stepKey: string, change: StepDraft) => store.getState().change(workflow, stepKey, change),
  };
}
