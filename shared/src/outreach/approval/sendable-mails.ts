import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import {
  contactLabels,
  earliestOf,
  formatContactSummary,
  hasEarlierMail,
  isAwaitingSending,
  isEmailStep,
  pickFirstEmailKeysPerRecipient,
  stepsOfPlan,
} from './plan-steps';

/** The approved mails of a plan. The first one per contact can be sent immediately, unless an earlier one awaits approval. */
interface SendablePendingEmails {
  totalPendingEmailCount: number;
  /** Without mails that are already being sent. */
  sendableCount: number;
  firstStepKeys: string[];
  firstContacts: string[];
  contactSummary: string;
  timing: string | null;
  hasFollowUpEmails: boolean;
}

export function summarizeSendablePendingEmails(
  plan: OutreachPlanCard | OutreachPlanStep[] | null | undefined,
  now = new Date(),
): SendablePendingEmails {
  const card: OutreachPlanCard | null | undefined = Array.isArray(plan) ? { steps: plan } : plan;
  const steps = stepsOfPlan(card);
  const approved = steps.filter((step) => isAwaitingSending(step) && isEmailStep(step));
  const sendable = approved.filter(({ step_key, send_immediately }) => step_key?.trim() && !send_immediately);
  const firstStepKeys = pickFirstEmailKeysPerRecipient(
    sendable.filter((step) => !hasEarlierMail(step, steps, now)),
  );
  const firsts = sendable.filter(({ step_key }) => firstStepKeys.includes(step_key?.trim() ?? ''));
  const firstContacts = contactLabels(firsts);
  const first = earliestOf(firsts, card?.timezone, now);
  return {
    totalPendingEmailCount: approved.length,
    sendableCount: sendable.length,
    firstStepKeys,
    firstContacts,
    contactSummary: formatContactSummary(firstContacts),
    timing:
      first &&
      (first.isPast
        ? `原定发送时间 ${first.clock}已过，将提前立即发出`
        : `原定最早 ${first.clock}发送，将提前立即发出`),
    hasFollowUpEmails: sendable.length > firstStepKeys.length,
  };
}

/** Whether the company is paused. Sending its mails, now or as planned, must resume it first. */
export const isMemberPausedForSendNow = ({ pool_status, plan }: OutreachPoolMember): boolean =>
  [pool_status, plan?.mission_status].some((status) => status?.trim().toLowerCase() === 'paused');

/** Splits companies into those with mails to send and those without, and counts the paused ones. */
export function groupPoolBatchSendNowTargets(members: readonly OutreachPoolMember[]) {
  const mails = members.map((member) => ({ member, ...summarizeSendablePendingEmails(member.plan) }));
  const sendable = mails.filter(({ firstStepKeys }) => firstStepKeys.length);
  const sendableMembers = sendable.map(({ member }) => member);
  const pausedMembers = sendableMembers.filter(isMemberPausedForSendNow);
  return {
    sendableMembers,
    skippedMembers: mails.filter(({ firstStepKeys }) => !firstStepKeys.length).map(({ member }) => member),
    pausedMembers,
    pausedCount: pausedMembers.length,
    estimatedFirstEmailCount: sendable.reduce((sum, { firstStepKeys }) => sum + firstStepKeys.length, 0),
    totalSendableEmailCount: sendable.reduce((sum, { sendableCount }) => sum + sendableCount, 0),
    hasFollowUpEmails: sendable.some(({ hasFollowUpEmails }) => hasFollowUpEmails),
  };
}
