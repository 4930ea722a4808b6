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

/** Only mails are HTML: whoever reads another message would read its tags. The addresses of links and pictures stay. */
const messageText = (html: string): string =>
  htmlToText(
    html
      .replace(/<img\b[^>]*?\bsrc="([^"]*)"[^>]*>/gi, '$1')
      .replace(
        /<a\b[^>]*?\bhref="(?:mailto:)?([^"]*)"[^>]*>(.*?)<\/a>/gi,
        (_, address: string, text: string) => (text.includes(address) ? text : `${text} (${address})`),
      ),
  );

/** The texts that were changed. An emptied one is none: an approval cannot clear a text. */
export function buildEditedParams(
  step: OutreachPlanStep,
  { subject, body }: PlanStepEdit = {},
): Record<string, string> | undefined {
  const text = body && !isEmailStep(step) && isRichTextHtml(body) ? messageText(body) : body?.trim();
  const title = subject?.trim();
  const edited = {
    ...(text && text !== stepDraftText(step) ? { [textFieldOf(step)]: text } : {}),
    ...(title && title !== step.subject?.trim() ? { subject: title } : {}),
  };
  return Object.keys(edited).length ? edited : undefined;
}

/** The step as it reads once the service has stored what `buildEditedParams` gives. */
export function withEditedParams(
  step: OutreachPlanStep,
  { subject, ...texts }: Record<string, string> = {},
): OutreachPlanStep {
  const [text] = Object.values(texts);
  return { ...step, ...(subject && { subject }), ...(text && { full_text: text }) };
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
