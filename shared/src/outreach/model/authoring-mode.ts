import { htmlToPlainText, isRichTextHtml } from '@/design/mail-html/sanitize';
import { buildUnconfiguredTemplateEmailSteps, DEFAULT_EMAIL_CONSTRAINTS } from './email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from './email-step';
import { parseEmailSourceTemplate, storedSourceTemplate } from './source-template';

interface OutreachEmailDesigner {
  authoring_mode: OutreachAuthoringMode;
  steps: OutreachEmailStep[];
}
const MAX_POINTS_FROM_TEMPLATE = 4;
const isFilled = (text: string | null | undefined) => !!text?.trim();
export const hasTemplate = ({ source_template }: Partial<OutreachEmailStep>) => isFilled(source_template);

export const stepHasStructuredAuthoring = (step: Partial<OutreachEmailStep>): boolean =>
  [...(step.content_points ?? []), ...(step.constraints ?? []), step.notes].some(isFilled);

/** Reads the stored mode. Older records have none; it then follows from their mails. */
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
  const storedMode = authoring_mode?.trim().toLowerCase();
  if (storedMode === 'points' || storedMode === 'template') return storedMode;
  return steps?.some(hasTemplate) && !steps.some(stepHasStructuredAuthoring) ? 'template' : 'points';
}

/** Cleans the template in template mode. Content of the other mode is kept, so that switching back loses nothing. */
const normalizeEmailDesignerStepForMode = (
  step: OutreachEmailStep,
  mode: OutreachAuthoringMode,
): OutreachEmailStep => {
  if (mode === 'points') return step;
  const { source_template, ...others } = step;
  const template = storedSourceTemplate(source_template);
  return template === undefined ? others : { ...others, source_template: template };
};
const normalizeOutreachEmailDesignerStepsForMode = (
  steps: readonly OutreachEmailStep[],
  mode: OutreachAuthoringMode,
): OutreachEmailStep[] => steps.map((step) => normalizeEmailDesignerStepForMode(step, mode));

/** The form's new value after a change of the sequence. */
export const buildOutreachEmailDesignerPatch = (
  steps: readonly OutreachEmailStep[],
  authoring_mode: OutreachAuthoringMode,
): OutreachEmailDesigner => ({
  authoring_mode,
  steps: normalizeOutreachEmailDesignerStepsForMode(steps, authoring_mode),
});

const PARAGRAPH_END = /<\/(?:p|div|li|h[1-6]|blockquote|tr)>|(?:<br[^>]*>\s*){2,}/i;
/** Returns each paragraph as one line without markup. The editor writes HTML; older mails are plain text. */
const splitParagraphs = (body: string): string[] =>
  isRichTextHtml(body)
    ? body.split(PARAGRAPH_END).map(htmlToPlainText)
    : body.split(/\n{2,}/).map((text) => text.replace(/\s+/g, ' ').trim());

/** Uses the template's first paragraphs as points, unless the mail has points, constraints or notes. */
function addPointsFromTemplate(step: OutreachEmailStep): OutreachEmailStep {
  const { body } = parseEmailSourceTemplate(step.source_template);
  if (stepHasStructuredAuthoring(step) || !body.trim()) return step;
  return {
    ...step,
    content_points: splitParagraphs(body).filter(Boolean).slice(0, MAX_POINTS_FROM_TEMPLATE),
    constraints: step.constraints.length ? step.constraints : [...DEFAULT_EMAIL_CONSTRAINTS],
  };
}

export const convertOutreachEmailStepsToAuthoringMode = (
  steps: readonly OutreachEmailStep[],
  mode: OutreachAuthoringMode,
): OutreachEmailStep[] =>
  normalizeOutreachEmailDesignerStepsForMode(
    mode === 'points' ? steps.map(addPointsFromTemplate) : steps,
    mode,
  );

/** The mails shown after switching to templates: the existing ones if any has a template, else one empty mail. */
export const resolveTemplateModeEntrySteps = (steps: readonly OutreachEmailStep[]): OutreachEmailStep[] =>
  steps.some(hasTemplate)
    ? convertOutreachEmailStepsToAuthoringMode(steps, 'template')
    : buildUnconfiguredTemplateEmailSteps();
