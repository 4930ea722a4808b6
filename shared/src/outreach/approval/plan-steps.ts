import { readUtc } from '@/platform/time';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { formatPlanClock } from '../model/plan-clock';
import { isDoneStepStatus, resolveStepStatusTone } from '../model/step-status';

const MAX_CONTACTS = 3;
/** Nobody gets two mails on one working day, unless the user sends the second one by itself. */
const MIN_INTERVAL_MS = 12 * 60 * 60 * 1000;

export const hasStatus = ({ status }: OutreachPlanStep, expected: string): boolean =>
  status?.trim().toUpperCase() === expected;
/** The whole plan, or the steps of its card if the response has no others. */
export const stepsOfPlan = (plan: OutreachPlanCard | null | undefined): OutreachPlanStep[] =>
  plan?.all_steps?.length ? plan.all_steps : (plan?.steps ?? []);
/** The card's steps, then those of the whole plan: most appear twice, but either list may be missing. */
export const listedSteps = (plan: OutreachPlanCard | null | undefined): OutreachPlanStep[] => [
  ...(plan?.steps ?? []),
  ...(plan?.all_steps ?? []),
];
export const stepOf = (plan: OutreachPlanCard, key: string): OutreachPlanStep =>
  stepsOfPlan(plan).find(({ step_key }) => step_key === key) ?? { step_key: key };
export const isAwaitingApproval = (step: OutreachPlanStep): boolean => hasStatus(step, 'AWAITING_APPROVAL');
/** Approved, but not yet sent. */
export const isAwaitingSending = (step: OutreachPlanStep): boolean => hasStatus(step, 'PENDING');
export const isUnsent = (step: OutreachPlanStep): boolean =>
  isAwaitingApproval(step) || isAwaitingSending(step);
export const awaitingApprovalSteps = (card: OutreachPlanCard | null | undefined): OutreachPlanStep[] =>
  (card?.steps ?? []).filter(isAwaitingApproval);
export const isSent = ({ status }: OutreachPlanStep): boolean => isDoneStepStatus(status);
/** Sent, or being sent at this moment. */
export const hasStarted = (step: OutreachPlanStep): boolean =>
  isSent(step) || resolveStepStatusTone(step.status) === 'running';
export const isApproved = (step: OutreachPlanStep): boolean => isAwaitingSending(step) || hasStarted(step);
/** Whether a mail is queued for immediate sending, or sent. Cancelled and failed ones may still have the mark. */
export const isSentOrQueuedNow = (step: OutreachPlanStep): boolean =>
  isSent(step) || (step.send_immediately === true && isApproved(step));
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
/** Whether an earlier mail to the same person is still to come or has only just left. This one may not be sent immediately then. */
export function hasEarlierMail(
  step: OutreachPlanStep,
  plan: readonly OutreachPlanStep[],
  now = new Date(),
): boolean {
  const person = recipientOf(step);
  const isRecent = (time: OutreachPlanStep['executed_at']) =>
    now.getTime() - (readUtc(time)?.getTime() ?? 0) < MIN_INTERVAL_MS;
  return plan.some(
    (other) =>
      isEmailStep(other) &&
      person !== '' &&
      recipientOf(other) === person &&
      (isSent(other)
        ? isRecent(other.executed_at)
        : (isAwaitingApproval(other) || isApproved(other)) && timeOf(other) < timeOf(step)),
  );
}
/** Of the mails that await approval, those that can be sent immediately. `plan` also has the mails that go first. */
export const selectImmediateFirstStepKeys = (
  steps: readonly OutreachPlanStep[],
  plan: readonly OutreachPlanStep[],
  now?: Date,
): string[] =>
  pickFirstEmailKeysPerRecipient(
    steps.filter((step) => isAwaitingApproval(step) && isEmailStep(step) && !hasEarlierMail(step, plan, now)),
  );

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
