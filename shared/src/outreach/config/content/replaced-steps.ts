import { hasTemplate } from '../../model/authoring-mode';
import type { OutreachEmailStep } from '../../model/email-step';

type Steps = readonly OutreachEmailStep[];

let count = 0;
/** A sequence that can be told from every other one, also from the same mails in another assistant's form. */
export function withOwnIds(steps: Steps): OutreachEmailStep[] {
  count += 1;
  return steps.map((step, at) => ({ ...step, id: `email-step-${Date.now()}-${count}-${at + 1}` }));
}

/**
 * The mails of the other way of writing, by the id of the first one that stands in their place. That goes wherever the form
 * goes, so they are found again after the section was closed.
 */
const replaced = new Map<string, Steps>();

/** The mails that stand in the place of others from now on. */
export function takePlaceOf(steps: Steps, next: Steps): OutreachEmailStep[] {
  const own = withOwnIds(next);
  if (own[0]) replaced.set(own[0].id, steps);
  return own;
}

/** The mails as they were before somebody looked at the other way of writing; what was written there waits as well. */
export function stepsOfOtherWay(steps: Steps): Steps | undefined {
  const id = steps[0]?.id ?? '';
  const before = replaced.get(id);
  replaced.delete(id);
  if (!before?.[0] || ![...steps, ...before].some(hasTemplate)) return before;
  const own = withOwnIds(before);
  if (own[0]) replaced.set(own[0].id, steps);
  return own;
}
