import { useMemo } from 'react';
import { useStore } from 'zustand';
import type { ChangeStored } from '@/design/mail-html';
import { listedSteps } from '../../approval/plan-steps';
import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard } from '../../model/plan';
import { draftOrigin, displayedText, completeDrafts } from './edits';
import { draftKeyOf, type PlanDrafts, type StepDraft } from './step-drafts';
import { useStepDrafts } from './StepDraftsProvider';

const NONE: PlanDrafts = {};
const NO_STEPS: readonly string[] = [];

/** The user's edits to a plan. */
export function usePlanDrafts(plan: OutreachPlanCard | null | undefined) {
  const store = useStepDrafts();
  const draftKey = draftKeyOf(plan);
  const storedDrafts = useStore(store, ({ plans }) => plans[draftKey] ?? NONE);
  const pictureUploads = useStore(store, (all) => all.pictureUploads[draftKey] ?? NO_STEPS);
  const drafts = useMemo(() => completeDrafts(storedDrafts, plan), [storedDrafts, plan]);
  const { change, replace, setPictureUploading } = store.getState();
  const storedDraft = (stepKey: string): StepDraft => store.getState().plans[draftKey]?.[stepKey] ?? {};
  const findStep = (stepKey: string) => listedSteps(plan).find(({ step_key = '' }) => step_key === stepKey);
  const editText = (stepKey: string, text: PlanStepEdit) => {
    const step = findStep(stepKey);
    const isFirstEdit = !storedDraft(stepKey).over;
    change(draftKey, stepKey, {
      ...(isFirstEdit && plan && step ? draftOrigin(plan, step) : {}),
      isDecided: false,
      ...text,
    });
  };
  return {
    drafts,
    /** Step keys with running picture uploads. */
    pictureUploads,
    setPictureUploading: (stepKey: string, isUploading: boolean) =>
      setPictureUploading(draftKey, stepKey, isUploading),
    /** Changes some fields of a step's draft. */
    change: (stepKey: string, fields: StepDraft) => change(draftKey, stepKey, fields),
    /** Replaces subject or body. */
    editText,
    /** Transforms the current body, for example to insert an uploaded picture. */
    transformBody: (stepKey: string, changed: ChangeStored) => {
      const step = findStep(stepKey);
      if (step) editText(stepKey, { body: changed(displayedText(step, storedDraft(stepKey)).body) });
    },
    /** Replaces all edits of a step, by default with none, which shows the assistant's text. Returns the former ones. */
    replaceDraft: (stepKey: string, draft: StepDraft = {}): StepDraft => {
      const former = storedDraft(stepKey);
      replace(draftKey, stepKey, draft);
      return former;
    },
  };
}
