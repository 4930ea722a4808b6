import {
  hasSameText,
  isAwaitingApproval,
  isEmailStep,
  isForAnother,
  recipientOf,
  stepDraftText,
} from '../../approval/plan-steps';
import { isEmptied, type PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { workflowOf, type PlanDrafts, type StepDraft, type StepDrafts } from './step-drafts';

/** Field by field the user's text, else the one that the service has now. */
export const shownText = (
  step: OutreachPlanStep,
  draft: StepDraft = {},
): { subject: string; body: string } => {
  const edit = isAwaitingApproval(step) ? draft : {};
  return { subject: edit.subject ?? step.subject ?? '', body: edit.body ?? stepDraftText(step) };
};

const textOf = (step: OutreachPlanStep): Required<PlanStepEdit> => ({
  subject: step.subject ?? '',
  body: stepDraftText(step),
});
/** What a first change to a step's text begins. */
export const begunOver = (step: OutreachPlanStep | undefined): Pick<StepDraft, 'over' | 'to'> =>
  step ? { over: textOf(step), to: recipientOf(step) } : {};

/** The assistant has written another text since the user began to change this one. */
export const isRewritten = (step: OutreachPlanStep, { over }: StepDraft = {}): boolean =>
  over !== undefined &&
  isAwaitingApproval(step) &&
  !hasSameText({ ...step, subject: over.subject, full_text: over.body }, step);

/** A rewritten mail stays the user's as a whole: a new subject belongs to the text that came with it. */
export const wholeDraft = (step: OutreachPlanStep | undefined, draft: StepDraft): StepDraft =>
  step && isRewritten(step, draft) ? { ...draft.over, ...draft } : draft;

/** What travels with an approval. */
export const dirtyStepEdits = (drafts: PlanDrafts): StepEdits =>
  Object.fromEntries(
    Object.entries(drafts).flatMap(([key, { subject, body }]) =>
      subject === undefined && body === undefined
        ? []
        : [
            [
              key,
              { ...(subject === undefined ? {} : { subject }), ...(body === undefined ? {} : { body }) },
            ] as const,
          ],
    ),
  );

/** The first of the steps whose text or subject the user has taken away: an approval would send the old one. */
export const findEmptiedStep = (
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
): OutreachPlanStep | undefined =>
  steps.find((step) => {
    const draft = drafts[step.step_key ?? ''];
    const hasNoSubject = draft?.subject?.trim() === '' && Boolean(step.subject?.trim());
    return draft && (isEmptied(step, draft) || (hasNoSubject && isEmailStep(step)));
  });

/** The first of the steps that would bring one person what the user has written to another. */
export const findReaddressedStep = (
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
): OutreachPlanStep | undefined =>
  steps.find((step) => isForAnother(drafts[step.step_key ?? '']?.to ?? '', step));

/** Whether the user has changed a text that waits, or is about to: only an approval on its card carries it. */
export function hasOwnTexts(
  { plans, awaitingPicture }: Pick<StepDrafts, 'plans' | 'awaitingPicture'>,
  plan: OutreachPlanCard | null | undefined,
): boolean {
  const workflow = workflowOf(plan);
  if (workflow in awaitingPicture) return true;
  const edits = dirtyStepEdits(plans[workflow] ?? {});
  return [...(plan?.steps ?? []), ...(plan?.all_steps ?? [])].some(
    (step) => isAwaitingApproval(step) && (step.step_key ?? '') in edits,
  );
}
