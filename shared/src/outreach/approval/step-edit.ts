import { htmlToDisplayText, htmlToText, isRichTextHtml } from '@/design/mail-html';
import type { OutreachPlanStep } from '../model/plan';
import { isEmailStep, stepDraftText } from './plan-steps';

/** What the user typed into a step's editor; a missing text is unchanged. */
export interface PlanStepEdit {
  subject?: string;
  body?: string;
}

/** The service knows the text by another name in each kind of message. */
function textFieldOf(step: OutreachPlanStep): string {
  if (isEmailStep(step)) return 'body';
  const action = step.action?.toLowerCase() ?? '';
  if (action.includes('invite')) return 'note';
  return action.includes('comment') ? 'comment' : 'text';
}

/** The texts that were changed. An emptied one is none: an approval cannot clear a text. */
export function buildEditedParams(
  step: OutreachPlanStep,
  { subject, body }: PlanStepEdit = {},
): Record<string, string> | undefined {
  // Only mails are HTML: others would read its tags.
  const isText = !isEmailStep(step) && isRichTextHtml(body ?? '');
  const text = isText ? htmlToText(body ?? '') : body?.trim();
  const title = subject?.trim();
  const edited = {
    ...(text && text !== stepDraftText(step) ? { [textFieldOf(step)]: text } : {}),
    ...(title && title !== step.subject?.trim() ? { subject: title } : {}),
  };
  return Object.keys(edited).length ? edited : undefined;
}

const hasNothing = (body: string): boolean => !/<img\b/i.test(body) && !htmlToDisplayText(body).trim();

/** Without the texts that the user has taken away: nothing can go out without them. */
export const writtenTexts = ({ subject, body }: PlanStepEdit): PlanStepEdit => ({
  ...(subject?.trim() ? { subject } : {}),
  ...(body === undefined || hasNothing(body) ? {} : { body }),
});

/** The user has taken everything out of the text: neither nothing nor the old text may go out now. */
export function isEmptied(step: OutreachPlanStep, { body }: PlanStepEdit = {}): boolean {
  if (body === undefined || body.trim() === stepDraftText(step)) return false;
  return hasNothing(body);
}
