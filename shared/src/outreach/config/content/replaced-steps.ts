import type { OutreachEmailStep } from '../../model/email-step';

type Steps = readonly OutreachEmailStep[];

let count = 0;
/** A sequence that can be told from every other one, also from the same mails in another assistant's form. */
export function withOwnIds(steps: Steps): OutreachEmailStep[] {
  count += 1;
  return steps.map((step, at) => ({ ...step, id: `email-step-${Date.now()}-${count}-${at + 1}` }));
}

/**
 * What the first, empty template has taken the place of, by its id. That goes wherever the form goes, so the mails are
 * found again after the section was closed.
 */
const replaced = new Map<string, Steps>();

export function beginTemplate(steps: Steps, template: Steps): OutreachEmailStep[] {
  const own = withOwnIds(template);
  if (own[0]) replaced.set(own[0].id, steps);
  return own;
}
/** The mails as they were, if nothing was written since. */
export function stepsBeforeTemplate(steps: Steps): Steps | undefined {
  const id = steps[0]?.id ?? '';
  const before = replaced.get(id);
  replaced.delete(id);
  return steps.some(({ source_template }) => source_template?.trim()) ? undefined : before;
}
