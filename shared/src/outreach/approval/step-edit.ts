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

/** The step as the user sees it. Emptied texts stay as planned, since an approval cannot clear a text. */
export function withEdit(step: OutreachPlanStep, { subject, body }: PlanStepEdit = {}): OutreachPlanStep {
  const text = body && !isEmailStep(step) && isRichTextHtml(body) ? messageText(body) : body?.trim();
  return {
    ...step,
    ...(subject?.trim() ? { subject: subject.trim() } : {}),
    ...(text ? { full_text: text } : {}),
  };
}

/**
 * Returns the texts to send with an approval: of a mail both, of other messages those that the user has changed. The assistant may
 * rewrite a mail until the request arrives, and then the version that the user has read must be sent.
 */
export function buildEditedParams(
  step: OutreachPlanStep,
  edit?: PlanStepEdit,
): Record<string, string> | undefined {
  const approved = withEdit(step, edit);
  const text = stepDraftText(approved);
  const subject = approved.subject?.trim();
  // Without its full text, a mail has only a preview here, which must not replace the text.
  const isFullMail = isEmailStep(step) && Boolean(approved.full_text);
  const params = {
    ...(text && (isFullMail || text !== stepDraftText(step)) ? { [textFieldOf(step)]: text } : {}),
    ...(subject && (isFullMail || subject !== step.subject?.trim()) ? { subject } : {}),
  };
  return Object.keys(params).length ? params : undefined;
}

/** Whether a mail has neither text nor pictures. */
export const isBlank = (body: string): boolean => !/<img\b/i.test(body) && !htmlToDisplayText(body).trim();

/** Whether the user has emptied the text. Then neither an empty nor the old text may be sent. */
export function isEmptied(step: OutreachPlanStep, { body }: PlanStepEdit = {}): boolean {
  if (body === undefined || body.trim() === stepDraftText(step)) return false;
  return isBlank(body);
}
