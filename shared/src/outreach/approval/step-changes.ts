import { htmlToDisplayText } from '@/design/mail-html';
import { hashText } from '@/platform/text-hash';
import type { OutreachPlanStep } from '../model/plan';
import { isUnsent, recipientOf, stepDraftText } from './plan-steps';

/** Subject and text as displayed. Pictures are ignored, since their URLs change. */
const readableText = (step: OutreachPlanStep): string =>
  [step.subject?.trim() ?? '', htmlToDisplayText(stepDraftText(step)).trim()].join('\n');

/** Whether two versions of a step have the same text; undefined if one of them lacks its full text. */
export const hasSameText = (step: OutreachPlanStep, current: OutreachPlanStep): boolean | undefined =>
  step.full_text && current.full_text ? readableText(step) === readableText(current) : undefined;

/** Whether a mail now goes to another person than the one it was read or edited for. */
export function hasOtherRecipient(previousRecipient: string, step: OutreachPlanStep): boolean {
  const currentRecipient = recipientOf(step);
  // An id ("cid:7") cannot be compared with a name ("name:Anna").
  const [kind] = previousRecipient.split(':', 1);
  return currentRecipient !== previousRecipient && currentRecipient.startsWith(`${kind}:`);
}
/** Whether a mail's text or recipient is known to have changed since it was displayed. */
export const hasChanged = (displayed: OutreachPlanStep, current: OutreachPlanStep): boolean =>
  hasSameText(displayed, current) === false || hasOtherRecipient(recipientOf(displayed), current);

/** Steps returned by `withoutText` have the hash instead of the text. */
const textHash = (step: OutreachPlanStep & { text_hash?: string }): string =>
  step.text_hash ?? hashText(readableText(step));

/** Removes the text. Unsent mails get its hash, to detect changes. */
export function withoutText(step: OutreachPlanStep): OutreachPlanStep & { text_hash?: string } {
  const { full_text: _, preview_text: __, ...rest } = step;
  return isUnsent(step) ? { ...rest, text_hash: textHash(step) } : rest;
}
/** Changes when the step's text or recipient changes. */
export const stepFingerprint = (step: OutreachPlanStep): string =>
  [step.step_key, recipientOf(step), textHash(step)].join(' ');
