import { hasTemplate } from '../../model/authoring-mode';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';

type Steps = readonly OutreachEmailStep[];

let copyCount = 0;
/**
 * Copies mails with new ids. A sequence is recognized by its first id, for example when "撤销" in a notice is pressed, but the
 * default mails have the same ids in every form.
 */
export function withNewIds(steps: Steps): OutreachEmailStep[] {
  copyCount += 1;
  return steps.map((step, index) => ({
    ...step,
    id: `email-step-${Date.now()}-${copyCount}-${index + 1}`,
  }));
}

/**
 * A change of the authoring mode replaces all mails; these are the replaced ones, for changing back. The key is the id of the first
 * mail that replaced them: it is part of the form, so they are found again after the section was unmounted.
 */
const replacedSteps = new Map<string, Steps>();

/** Returns `next` with new ids and remembers `steps` as the mails it replaces. */
export function replaceAndRemember(steps: Steps, next: Steps): OutreachEmailStep[] {
  const copies = withNewIds(next);
  if (copies[0]) replacedSteps.set(copies[0].id, steps);
  return copies;
}

/**
 * Changes back to the mails that `steps` replaced, if any; `mode` is theirs. Now these replace `steps`, so that the next change
 * restores them.
 */
export function restoreReplacedSteps(steps: Steps, mode: OutreachAuthoringMode): Steps | undefined {
  const id = steps[0]?.id ?? '';
  const replaced = replacedSteps.get(id);
  if (!replaced) return undefined;
  replacedSteps.delete(id);
  // Without any template, the user has only looked at the template mode. With their former ids, the mails do not count as edited.
  if (mode === 'points' && ![...steps, ...replaced].some(hasTemplate)) return replaced;
  return replaceAndRemember(steps, replaced);
}
