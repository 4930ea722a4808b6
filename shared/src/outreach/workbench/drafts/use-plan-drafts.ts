import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import type { ChangeStored } from '@/design/mail-html';
import { isAwaitingApproval } from '../../approval/plan-steps';
import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard } from '../../model/plan';
import { begunOver, shownText, wholeDraft } from './edits';
import { workflowOf, type PlanDrafts, type StepDraft } from './step-drafts';
import { useStepDrafts } from './StepDraftsProvider';

const NONE: PlanDrafts = {};
const NO_STEPS: readonly string[] = [];

/** What the user has begun with a plan. Steps that wait no longer are decided: their drafts go. */
export function usePlanDrafts(plan: OutreachPlanCard | null | undefined) {
  const store = useStepDrafts();
  const workflow = workflowOf(plan);
  const begun = useStore(store, ({ plans }) => plans[workflow] ?? NONE);
  const awaitingPicture = useStore(store, (all) => all.awaitingPicture[workflow] ?? NO_STEPS);
  const steps = useMemo(
    () =>
      new Map(
        [...(plan?.all_steps ?? []), ...(plan?.steps ?? [])].map((step) => [step.step_key ?? '', step]),
      ),
    [plan],
  );
  const drafts = useMemo(
    () =>
      Object.fromEntries(
        Object.entries(begun).map(([key, draft]) => [key, wholeDraft(steps.get(key), draft)]),
      ),
    [begun, steps],
  );
  useEffect(() => {
    const decided = Object.keys(begun).filter((key) => {
      const step = steps.get(key);
      return step?.status && !isAwaitingApproval(step);
    });
    if (decided.length) store.getState().forget(workflow, decided);
  }, [begun, steps, store, workflow]);
  const { change, forget, notePicture } = store.getState();
  const write = (stepKey: string, text: PlanStepEdit) => {
    const { over } = store.getState().plans[workflow]?.[stepKey] ?? {};
    change(workflow, stepKey, { ...(over ? {} : begunOver(steps.get(stepKey))), ...text });
  };
  return {
    drafts,
    /** The steps into whose text a picture is on its way. */
    awaitingPicture,
    notePicture: (stepKey: string, isUploading: boolean) => notePicture(workflow, stepKey, isUploading),
    change: (stepKey: string, next: StepDraft) => change(workflow, stepKey, next),
    /** Changes the text itself. */
    write,
    /** Changes what stands in the text by now. */
    rewrite: (stepKey: string, changed: ChangeStored) => {
      const step = steps.get(stepKey);
      const draft = store.getState().plans[workflow]?.[stepKey];
      if (step) write(stepKey, { body: changed(shownText(step, draft).body) });
    },
    /** The assistant's text takes the place of the user's; gives the way back. */
    giveUp: (stepKey: string) => {
      const draft = store.getState().plans[workflow]?.[stepKey];
      forget(workflow, [stepKey]);
      return () => draft && change(workflow, stepKey, draft);
    },
  };
}
