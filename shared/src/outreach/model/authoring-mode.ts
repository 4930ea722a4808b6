import { htmlToPlainText, isRichTextHtml } from '@/design/mail-html/sanitize';
import { buildUnconfiguredTemplateEmailSteps, DEFAULT_EMAIL_CONSTRAINTS } from './email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from './email-step';
import { parseEmailSourceTemplate, storedSourceTemplate } from './source-template';

interface OutreachEmailDesigner {
  authoring_mode: OutreachAuthoringMode;
  steps: OutreachEmailStep[];
}
const MOST_POINTS_OF_A_TEMPLATE = 4;
const isFilled = (text: string | null | undefined) => !!text?.trim();
export const hasTemplate = ({ source_template }: Partial<OutreachEmailStep>) => isFilled(source_template);

export const stepHasStructuredAuthoring = (step: Partial<OutreachEmailStep>): boolean =>
  [...(step.content_points ?? []), ...(step.constraints ?? []), step.notes].some(isFilled);

/** What a record says; an older one says nothing, and its mails tell. */
export function resolveOutreachEmailAuthoringMode(
  designer:
    | { authoring_mode?: string | null; steps?: readonly Partial<OutreachEmailStep>[] | null }
    | readonly Partial<OutreachEmailStep>[]
    | null
    | undefined,
): OutreachAuthoringMode {
  const isList = (value: typeof designer): value is readonly Partial<OutreachEmailStep>[] =>
    Array.isArray(value);
  const { authoring_mode, steps } = isList(designer) ? { steps: designer } : (designer ?? {});
  const said = authoring_mode?.trim().toLowerCase();
  if (said === 'points' || said === 'template') return said;
  return steps?.some(hasTemplate) && !steps.some(stepHasStructuredAuthoring) ? 'template' : 'points';
}

/** Both kinds of content stay with a mail, so that changing the mode and back loses nothing. */
export const normalizeEmailDesignerStepForMode = (
  step: OutreachEmailStep,
  mode: OutreachAuthoringMode,
): OutreachEmailStep => {
  if (mode === 'points') return step;
  const { source_template, ...others } = step;
  const template = storedSourceTemplate(source_template);
  return template === undefined ? others : { ...others, source_template: template };
};
export const normalizeOutreachEmailDesignerStepsForMode = (
  steps: readonly OutreachEmailStep[],
  mode: OutreachAuthoringMode,
): OutreachEmailStep[] => steps.map((step) => normalizeEmailDesignerStepForMode(step, mode));

/** What a change of the sequence writes into the form. */
export const buildOutreachEmailDesignerPatch = (
  steps: readonly OutreachEmailStep[],
  authoring_mode: OutreachAuthoringMode,
): OutreachEmailDesigner => ({
  authoring_mode,
  steps: normalizeOutreachEmailDesignerStepsForMode(steps, authoring_mode),
});

const PARAGRAPH_END = /<\/(?:p|div|li|h[1-6]|blockquote|tr)>|(?:<br[^>]*>\s*){2,}/i;
/** Each as one line without markup: the editor writes HTML, older mails are text. */
const paragraphsOf = (body: string): string[] =>
  isRichTextHtml(body)
    ? body.split(PARAGRAPH_END).map(htmlToPlainText)
    : body.split(/\n{2,}/).map((text) => text.replace(/\s+/g, ' ').trim());

/** A written mail without points gives its first paragraphs as points. */
function withPointsOfTemplate(step: OutreachEmailStep): OutreachEmailStep {
  const { body } = parseEmailSourceTemplate(step.source_template);
  if (stepHasStructuredAuthoring(step) || !body.trim()) return step;
  return {
    ...step,
    content_points: paragraphsOf(body).filter(Boolean).slice(0, MOST_POINTS_OF_A_TEMPLATE),
    constraints: step.constraints.length ? step.constraints : [...DEFAULT_EMAIL_CONSTRAINTS],
  };
}

export const convertOutreachEmailStepsToAuthoringMode = (
  steps: readonly OutreachEmailStep[],
  mode: OutreachAuthoringMode,
): OutreachEmailStep[] =>
  normalizeOutreachEmailDesignerStepsForMode(
    mode === 'points' ? steps.map(withPointsOfTemplate) : steps,
    mode,
  );

/** The mails that somebody finds who now writes them himself: his own, else one empty one. */
export const resolveTemplateModeEntrySteps = (steps: readonly OutreachEmailStep[]): OutreachEmailStep[] =>
  steps.some(hasTemplate)
    ? convertOutreachEmailStepsToAuthoringMode(steps, 'template')
    : buildUnconfiguredTemplateEmailSteps();
