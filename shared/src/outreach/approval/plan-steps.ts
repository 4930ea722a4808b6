import { htmlToDisplayText } from '@/design/mail-html';
import { hashText } from '@/platform/text-hash';
import { readUtc } from '@/platform/time';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { formatPlanClock } from '../model/plan-clock';
import { isDoneStepStatus, resolveStepStatusTone } from '../model/step-status';

const MAX_CONTACTS = 3;

export const hasStatus = ({ status }: OutreachPlanStep, expected: string): boolean =>
  status?.trim().toUpperCase() === expected;
/** All steps of the plan; some responses contain only the steps for the card. */
export const stepsOfPlan = (plan: OutreachPlanCard | null | undefined): OutreachPlanStep[] =>
  plan?.all_steps?.length ? plan.all_steps : (plan?.steps ?? []);
/** The steps of the card and of the plan, which may contain the same one. Look for one in this order. */
export const listedSteps = (plan: OutreachPlanCard | null | undefined): OutreachPlanStep[] => [
  ...(plan?.steps ?? []),
  ...(plan?.all_steps ?? []),
];
export const stepOf = (plan: OutreachPlanCard, key: string): OutreachPlanStep =>
  stepsOfPlan(plan).find(({ step_key }) => step_key === key) ?? { step_key: key };
export const isAwaitingApproval = (step: OutreachPlanStep): boolean => hasStatus(step, 'AWAITING_APPROVAL');
/** Approved, but not yet sent. */
export const isAwaitingSending = (step: OutreachPlanStep): boolean => hasStatus(step, 'PENDING');
export const awaitingApprovalSteps = (card: OutreachPlanCard | null | undefined): OutreachPlanStep[] =>
  (card?.steps ?? []).filter(isAwaitingApproval);
export const isSent = ({ status }: OutreachPlanStep): boolean => isDoneStepStatus(status);
export const isApproved = (step: OutreachPlanStep): boolean =>
  isAwaitingSending(step) || resolveStepStatusTone(step.status) === 'running' || isSent(step);
/** Whether a mail is queued for immediate sending, or sent. */
export const isSentNow = (step: OutreachPlanStep): boolean => step.send_immediately === true || isSent(step);
/** Plans and exits are confirmed as a whole. No mail is sent by that. */
export const isConfirmedAsWhole = ({ kind }: OutreachPlanCard): boolean => kind === 'plan' || kind === 'exit';
export const isEmailPlanAction = (action: string | null | undefined): boolean => /mail/i.test(action ?? '');
export const isEmailStep = ({ action }: OutreachPlanStep): boolean => isEmailPlanAction(action);

/** The contact's name without the address. */
export function contactLabelOf({ contact_name }: OutreachPlanStep): string {
  const name = contact_name?.trim() ?? '';
  const bare = name.replace(/<[^>]*>/g, '').replace(/\([^()]*@[^()]*\)/g, '');
  return bare.trim() || name;
}
export const contactLabels = (steps: readonly OutreachPlanStep[]): string[] => [
  ...new Set(steps.map(contactLabelOf).filter(Boolean)),
];
export const formatContactSummary = (labels: readonly string[]): string =>
  labels.slice(0, MAX_CONTACTS).join('、') + (labels.length > MAX_CONTACTS ? ` 等 ${labels.length} 人` : '');

/** Steps without a valid time are sorted last. */
const timeOf = ({ scheduled_at }: OutreachPlanStep): number =>
  readUtc(scheduled_at)?.getTime() ?? Number.POSITIVE_INFINITY;

/** Identifies the contact of a step; empty if unknown. */
export function recipientOf(step: OutreachPlanStep): string {
  const contact = step.contact_id?.trim();
  const label = contactLabelOf(step);
  return contact ? `cid:${contact}` : label && `name:${label}`;
}
/** Whether a mail now goes to another person than the one it was read or edited for. */
export function hasOtherRecipient(previousRecipient: string, step: OutreachPlanStep): boolean {
  const currentRecipient = recipientOf(step);
  const [kind] = previousRecipient.split(':', 1);
  return currentRecipient !== previousRecipient && currentRecipient.startsWith(`${kind}:`);
}

/** Keys of the first mail per contact, by time, then by list order. */
export function pickFirstEmailKeysPerRecipient(steps: readonly OutreachPlanStep[]): string[] {
  const firsts = new Map<string, string>();
  for (const step of steps.toSorted((a, b) => timeOf(a) - timeOf(b))) {
    const key = step.step_key?.trim();
    if (!key) continue;
    const person = recipientOf(step) || `step:${key}`;
    if (!firsts.has(person)) firsts.set(person, key);
  }
  return [...firsts.values()];
}
export const selectImmediateFirstStepKeys = (steps: readonly OutreachPlanStep[]): string[] =>
  pickFirstEmailKeysPerRecipient(steps.filter((step) => isAwaitingApproval(step) && isEmailStep(step)));

/** The earliest scheduled time in the plan's time zone. */
export function earliestOf(
  steps: readonly OutreachPlanStep[],
  timezone: string | null | undefined,
  now: Date,
): { clock: string; isPast: boolean } | null {
  const time = Math.min(...steps.map(timeOf));
  const clock = formatPlanClock(time, timezone);
  return clock ? { clock, isPast: time < now.getTime() } : null;
}

/** The text of a step, or its preview if the full text is missing. */
export const stepDraftText = ({ full_text, preview_text }: OutreachPlanStep): string =>
  (full_text || preview_text || '').trim();

/** Subject and text as displayed. Pictures are ignored, since their URLs change. */
const readableText = (step: OutreachPlanStep): string =>
  [step.subject?.trim() ?? '', htmlToDisplayText(stepDraftText(step)).trim()].join('\n');
/** Whether two versions of a step have the same text; undefined if one of them lacks its full text. */
export const hasSameText = (step: OutreachPlanStep, current: OutreachPlanStep): boolean | undefined =>
  step.full_text && current.full_text ? readableText(step) === readableText(current) : undefined;
/** Whether a mail's text or recipient is known to have changed since it was displayed. */
export const hasChanged = (displayed: OutreachPlanStep, current: OutreachPlanStep): boolean =>
  hasSameText(displayed, current) === false || hasOtherRecipient(recipientOf(displayed), current);

/** Steps returned by `withoutText` have the hash instead of the text. */
const textHash = (step: OutreachPlanStep & { text_hash?: string }): string =>
  step.text_hash ?? hashText(readableText(step));
export const isUnsent = (step: OutreachPlanStep): boolean =>
  isAwaitingApproval(step) || isAwaitingSending(step);

/** Removes the text. Unsent mails get its hash, to detect changes. */
export function withoutText(step: OutreachPlanStep): OutreachPlanStep & { text_hash?: string } {
  const { full_text: _, preview_text: __, ...rest } = step;
  return isUnsent(step) ? { ...rest, text_hash: textHash(step) } : rest;
}
/** Changes when the step's text or recipient changes. */
export const stepFingerprint = (step: OutreachPlanStep): string =>
  [step.step_key, recipientOf(step), textHash(step)].join(' ');
