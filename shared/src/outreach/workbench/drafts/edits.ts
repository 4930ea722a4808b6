import {
  awaitingApprovalSteps,
  isAwaitingApproval,
  isEmailStep,
  listedSteps,
  recipientOf,
  stepDraftText,
} from '../../approval/plan-steps';
import { hasSameText, hasOtherRecipient } from '../../approval/step-changes';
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

/** What to store with the first edit of a step. */
export const draftOrigin = (
  { agent_id, company_basic_id }: OutreachPlanCard,
  step: OutreachPlanStep,
): StepDraft => ({
  over: displayedText(step),
  to: recipientOf(step),
  ...(agent_id && company_basic_id ? { company: [agent_id, company_basic_id] } : {}),
});

/** Whether the assistant is known to have changed the text since the user started editing it. */
export const isRewritten = (step: OutreachPlanStep, { over: original }: StepDraft = {}): boolean =>
  original !== undefined &&
  isAwaitingApproval(step) &&
  hasSameText({ subject: original.subject, full_text: original.body }, step) === false;

/**
 * Completes the stored drafts of a plan. If the assistant has rewritten an edited mail, its draft is filled with the original text,
 * so that the user's subject and body still belong together.
 */
export function completeDrafts(
  stored: PlanDrafts | undefined,
  plan: OutreachPlanCard | null | undefined,
): PlanDrafts {
  const steps = listedSteps(plan);
  const complete = ([key, draft]: [string, StepDraft]) => {
    const step = steps.find(({ step_key }) => step_key === key);
    const { over: original } = draft;
    return [key, step && isRewritten(step, draft) ? { ...original, ...draft } : draft] as const;
  };
  return Object.fromEntries(Object.entries(stored ?? {}).map(complete));
}

const editedTexts = ({ subject, body }: StepDraft): PlanStepEdit => ({
  ...(subject === undefined ? {} : { subject }),
  ...(body === undefined ? {} : { body }),
});
/** The edits to send with an approval. */
export const dirtyStepEdits = (drafts: PlanDrafts): StepEdits =>
  Object.fromEntries(
    Object.entries(drafts)
      .map(([key, draft]) => [key, editedTexts(draft)] as const)
      .filter(([, edit]) => Object.keys(edit).length),
  );

/** What an approval of the plan sends: the user's edits, and the mails to send immediately. */
export const approvalOf = (plan: OutreachPlanCard, drafts: PlanDrafts) => ({
  edits: dirtyStepEdits(drafts),
  immediateStepKeys: awaitingApprovalSteps(plan).flatMap(({ step_key = '' }) =>
    drafts[step_key]?.isImmediate ? [step_key] : [],
  ),
});

/**
 * Why the mails cannot be approved yet: a picture is being uploaded, or the user has emptied a subject or text. An approval cannot
 * clear those, so the old ones would be sent.
 */
export function findUnfinished(
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
  pictureUploads: readonly string[] = [],
): { key?: string | undefined; text: string } | undefined {
  if (steps.some(({ step_key = '' }) => pictureUploads.includes(step_key)))
    return { text: '邮件图片上传中，请稍候再批准' };
  const emptied = steps.find((step) => {
    const draft = drafts[step.step_key ?? ''];
    const isSubjectEmptied =
      isEmailStep(step) && draft?.subject?.trim() === '' && Boolean(step.subject?.trim());
    return isSubjectEmptied || isEmptied(step, draft);
  });
  return emptied && { key: emptied.step_key, text: '邮件主题或正文是空的，请填写后再批准' };
}

/** The first step whose recipient has changed since the user edited its mail. */
export const findReaddressedStep = (
  steps: readonly OutreachPlanStep[],
  drafts: PlanDrafts,
): OutreachPlanStep | undefined =>
  steps.find((step) => hasOtherRecipient(drafts[step.step_key ?? '']?.to ?? '', step));

/** Whether the plan has edits or running uploads. An approval on its card includes them, a batch does not. */
export function hasLocalEdits(
  { plans, pictureUploads }: Pick<StepDrafts, 'plans' | 'pictureUploads'>,
  plan: OutreachPlanCard | null | undefined,
): boolean {
  const draftKey = draftKeyOf(plan);
  if (draftKey in pictureUploads) return true;
  const edits = dirtyStepEdits(plans[draftKey] ?? {});
  return listedSteps(plan).some((step) => isAwaitingApproval(step) && (step.step_key ?? '') in edits);
}
