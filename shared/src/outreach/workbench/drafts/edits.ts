import {
  hasSameText,
  isAwaitingApproval,
  isEmailStep,
  hasOtherRecipient,
  recipientOf,
  stepDraftText,
} from '../../approval/plan-steps';
import { isEmptied, type PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import { draftKeyOf, type PlanDrafts, type StepDraft, type StepDrafts } from './step-drafts';

/** The text to display: for each field the user's edit, else the service's current text. */
export const displayedText = (
  step: OutreachPlanStep,
  draft: StepDraft = {},
): { subject: string; body: string } => {
  const edit = isAwaitingApproval(step) ? draft : {};
  return { subject: edit.subject ?? step.subject ?? '', body: edit.body ?? stepDraftText(step) };
};

const originalTextOf = (step: OutreachPlanStep): Required<PlanStepEdit> => ({
  subject: step.subject ?? '',
  body: stepDraftText(step),
});
/** The step's text and recipient at the time of the first edit. */
export const draftOrigin = (step: OutreachPlanStep | undefined): Pick<StepDraft, 'over' | 'to'> =>
  step ? { over: originalTextOf(step), to: recipientOf(step) } : {};

/** Whether the assistant has changed the text since the user started editing it. */
export const isRewritten = (step: OutreachPlanStep, { over }: StepDraft = {}): boolean =>
  over !== undefined &&
  isAwaitingApproval(step) &&
  !hasSameText({ ...step, subject: over.subject, full_text: over.body }, step);

/**
 * If the assistant has rewritten the mail, fills the draft with the original text, so that the user's subject and body
 * still belong together.
 */
export const completeDraft = (step: OutreachPlanStep | undefined, draft: StepDraft): StepDraft =>
  step && isRewritten(step, draft) ? { ...draft.over, ...draft } : draft;

/** The edits to send with an approval. */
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

/** The first step whose subject or body the user has emptied. An approval would send the old text. */
export const findEmptiedStep = (
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
): OutreachPlanStep | undefined =>
  steps.find((step) => {
    const draft = drafts[step.step_key ?? ''];
    const hasNoSubject = draft?.subject?.trim() === '' && Boolean(step.subject?.trim());
    return draft && (isEmptied(step, draft) || (hasNoSubject && isEmailStep(step)));
  });

/** The first step whose recipient has changed since the user edited its mail. */
export const findReaddressedStep = (
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
): OutreachPlanStep | undefined =>
  steps.find((step) => hasOtherRecipient(drafts[step.step_key ?? '']?.to ?? '', step));

/** Whether the plan has edits or running uploads. Only an approval on its card includes them. */
export function hasLocalEdits(
  { plans, pictureUploads }: Pick<StepDrafts, 'plans' | 'pictureUploads'>,
  plan: OutreachPlanCard | null | undefined,
): boolean {
  const workflow = draftKeyOf(plan);
  if (workflow in pictureUploads) return true;
  const edits = dirtyStepEdits(plans[workflow] ?? {});
  return [...(plan?.steps ?? []), ...(plan?.all_steps ?? [])].some(
    (step) => isAwaitingApproval(step) && (step.step_key ?? '') in edits,
  );
}
