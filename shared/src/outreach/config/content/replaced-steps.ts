import { hasTemplate } from '../../model/authoring-mode';
import type { OutreachEmailStep } from '../../model/email-step';

type Steps = readonly OutreachEmailStep[];

let copyCount = 0;
/** Copies mails with ids that no other form contains, unlike those of the default mails. */
export function withNewIds(steps: Steps): OutreachEmailStep[] {
  copyCount += 1;
  return steps.map((step, index) => ({
    ...step,
    id: `email-step-${Date.now()}-${copyCount}-${index + 1}`,
  }));
}

/**
 * The mails of the other authoring mode, by the id of the first mail that replaced them. The id is part of the form,
 * so they are found again after the section was unmounted.
 */
const replacedSteps = new Map<string, Steps>();

/** Returns `next` with new ids and remembers `steps` as the mails it replaces. */
export function replaceAndRemember(steps: Steps, next: Steps): OutreachEmailStep[] {
  const copies = withNewIds(next);
  if (copies[0]) replacedSteps.set(copies[0].id, steps);
  return copies;
}

/** Returns the mails that `steps` replaced, if any; remembers `steps` in turn. */
export function restoreReplacedSteps(steps: Steps): Steps | undefined {
  const id = steps[0]?.id ?? '';
  const replaced = replacedSteps.get(id);
  if (!replaced) return undefined;
  replacedSteps.delete(id);
  const isTemplateWritten = [...steps, ...replaced].some(hasTemplate);
  // With their former ids, the mails do not count as edited.
  return isTemplateWritten ? replaceAndRemember(steps, replaced) : replaced;
}
