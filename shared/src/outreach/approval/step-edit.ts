import { htmlToDisplayText, htmlToText, isRichTextHtml } from '@/design/mail-html';
import type { OutreachPlanStep } from '../model/plan';
import { isEmailStep, stepDraftText } from './plan-steps';

/** The user's edits to a step; undefined fields are unchanged. */
export interface PlanStepEdit {
  subject?: string;
  body?: string;
}

/** The service's field name for the text depends on the kind of message. */
function textFieldOf(step: OutreachPlanStep): string {
  if (isEmailStep(step)) return 'body';
  const action = step.action?.toLowerCase() ?? '';
  if (action.includes('invite')) return 'note';
  return action.includes('comment') ? 'comment' : 'text';
}

/** Converts HTML to plain text, since only mails support HTML. Keeps the URLs of links and pictures. */
const messageText = (html: string): string =>
  htmlToText(
    html
      .replace(/<img\b[^>]*?\bsrc="([^"]*)"[^>]*>/gi, '$1')
      .replace(
        /<a\b[^>]*?\bhref="(?:mailto:)?([^"]*)"[^>]*>(.*?)<\/a>/gi,
        (_, address: string, text: string) => (text.includes(address) ? text : `${text} (${address})`),
      ),
  );

/** The changed texts. Emptied ones are left out, since an approval cannot clear a text. */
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

/** The step after the service has stored the result of `buildEditedParams`. */
export function withEditedParams(
  step: OutreachPlanStep,
  { subject, ...textParam }: Record<string, string> = {},
): OutreachPlanStep {
  // The name of the text's field depends on the step, see `textFieldOf`.
  const [text] = Object.values(textParam);
  return { ...step, ...(subject && { subject }), ...(text && { full_text: text }) };
}

const isBlank = (body: string): boolean => !/<img\b/i.test(body) && !htmlToDisplayText(body).trim();

/** Removes emptied fields. */
export const withoutEmptied = ({ subject, body }: PlanStepEdit): PlanStepEdit => ({
  ...(subject?.trim() ? { subject } : {}),
  ...(body === undefined || isBlank(body) ? {} : { body }),
});

/** Whether the user has emptied the text. Then neither an empty nor the old text may be sent. */
export function isEmptied(step: OutreachPlanStep, { body }: PlanStepEdit = {}): boolean {
  if (body === undefined || body.trim() === stepDraftText(step)) return false;
  return isBlank(body);
}
