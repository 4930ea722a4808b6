import { hasTemplate } from '../../model/authoring-mode';
import type { OutreachEmailStep } from '../../model/email-step';

type Steps = readonly OutreachEmailStep[];

let sequenceCount = 0;
/** Copies the mails with new ids, unique across all assistants' forms. */
export function withNewIds(steps: Steps): OutreachEmailStep[] {
  sequenceCount += 1;
  return steps.map((step, index) => ({
    ...step,
    id: `email-step-${Date.now()}-${sequenceCount}-${index + 1}`,
  }));
}

/**
 * Mails of the other authoring mode, by the id of the first mail that replaced them. The id is part of the form, so
 * they are found again after the section was unmounted.
 */
const replacedSteps = new Map<string, Steps>();

/** Returns `next` with new ids and remembers `steps` as the mails it replaces. */
export function replaceSteps(steps: Steps, next: Steps): OutreachEmailStep[] {
  const copies = withNewIds(next);
  if (copies[0]) replacedSteps.set(copies[0].id, steps);
  return copies;
}

/** Returns the mails that `steps` replaced, if any. Remembers `steps` in turn if one of them has a template. */
export function restoreReplacedSteps(steps: Steps): Steps | undefined {
  const id = steps[0]?.id ?? '';
  const replaced = replacedSteps.get(id);
  replacedSteps.delete(id);
  if (!replaced?.[0] || ![...steps, ...replaced].some(hasTemplate)) return replaced;
  const copies = withNewIds(replaced);
  if (copies[0]) replacedSteps.set(copies[0].id, steps);
  return copies;
}
