import { htmlToPlainText, isRichTextHtml } from '@/design/mail-html/sanitize';
import { DEFAULT_EMAIL_CONSTRAINTS } from './email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from './email-step';
import type { OutreachPromptSlots } from './form';
import { parseEmailSourceTemplate, storedSourceTemplate } from './source-template';

const MAX_POINTS_FROM_TEMPLATE = 4;
const isFilled = (text: string | null | undefined) => !!text?.trim();

export const hasTemplate = ({ source_template }: Partial<OutreachEmailStep>) => isFilled(source_template);
/** Whether the mail has points, constraints or notes from which the assistant can write it. */
export const hasInstructions = (step: Partial<OutreachEmailStep>): boolean =>
  [...(step.content_points ?? []), ...(step.constraints ?? []), step.notes].some(isFilled);

/** Reads the stored mode. Older records have none; it then follows from their mails. */
export function resolveOutreachEmailAuthoringMode(
  designer:
    | { authoring_mode?: string | null; steps?: readonly Partial<OutreachEmailStep>[] | null }
    | null
    | undefined,
): OutreachAuthoringMode {
  const { authoring_mode, steps } = designer ?? {};
  const storedMode = authoring_mode?.trim().toLowerCase();
  if (storedMode === 'points' || storedMode === 'template') return storedMode;
  return steps?.some(hasTemplate) && !steps.some(hasInstructions) ? 'template' : 'points';
}

/** The form's new value after a change of the sequence. Mails keep their points also in template mode. */
export const buildOutreachEmailDesignerPatch = (
  steps: readonly OutreachEmailStep[],
  authoring_mode: OutreachAuthoringMode,
): OutreachPromptSlots['email']['email_designer'] => ({
  authoring_mode,
  steps: steps.map((step) => {
    if (authoring_mode === 'points') return step;
    const { source_template, ...others } = step;
    const template = storedSourceTemplate(source_template);
    return template === undefined ? others : { ...others, source_template: template };
  }),
});

const PARAGRAPH_END = /<\/(?:p|div|li|h[1-6]|blockquote|tr)>|(?:<br[^>]*>\s*){2,}/i;
/** Returns each paragraph as one line without markup. The editor writes HTML; older mails are plain text. */
const splitParagraphs = (body: string): string[] =>
  isRichTextHtml(body)
    ? body.split(PARAGRAPH_END).map(htmlToPlainText)
    : body.split(/\n{2,}/).map((text) => text.replace(/\s+/g, ' ').trim());

/** Uses the template's first paragraphs as points if the mail has none. */
export function addPointsFromTemplate(step: OutreachEmailStep): OutreachEmailStep {
  const { body } = parseEmailSourceTemplate(step.source_template);
  if (hasInstructions(step) || !body.trim()) return step;
  return {
    ...step,
    content_points: splitParagraphs(body).filter(Boolean).slice(0, MAX_POINTS_FROM_TEMPLATE),
    constraints: step.constraints.length ? step.constraints : [...DEFAULT_EMAIL_CONSTRAINTS],
  };
}
