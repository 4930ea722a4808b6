import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard } from '../model/plan';
import {
  contactLabels,
  earliestOf,
  formatContactSummary,
  hasStatus,
  isEmailStep,
  pickFirstEmailKeysPerRecipient,
  stepsOfPlan,
} from './plan-steps';

/** The approved mails of a plan that can be sent immediately: the first one per contact. */
export function summarizeSendablePendingEmails(plan: OutreachPlanCard | null | undefined, now = new Date()) {
  const sendable = stepsOfPlan(plan).filter(
    (step) =>
      hasStatus(step, 'PENDING') && isEmailStep(step) && step.step_key?.trim() && !step.send_immediately,
  );
  const firstStepKeys = pickFirstEmailKeysPerRecipient(sendable);
  const firsts = sendable.filter(({ step_key }) => firstStepKeys.includes(step_key?.trim() ?? ''));
  const first = earliestOf(firsts, plan?.timezone, now);
  return {
    /** Includes the follow-ups. */
    sendableCount: sendable.length,
    firstStepKeys,
    contactSummary: formatContactSummary(contactLabels(firsts)),
    timing:
      first &&
      (first.isPast
        ? `原定发送时间 ${first.clock}已过，将提前立即发出`
        : `原定最早 ${first.clock}发送，将提前立即发出`),
    hasFollowUpEmails: sendable.length > firstStepKeys.length,
  };
}

export const isMemberPaused = ({ pool_status, plan }: OutreachPoolMember): boolean =>
  [pool_status, plan?.mission_status].some((status) => status?.trim().toLowerCase() === 'paused');

/** The companies with mails that can be sent immediately, and what a batch would send. */
export function groupPoolBatchSendNowTargets(members: readonly OutreachPoolMember[]) {
  const targets = members
    .map((member) => ({ member, ...summarizeSendablePendingEmails(member.plan) }))
    .filter(({ firstStepKeys }) => firstStepKeys.length);
  return {
    sendableMembers: targets.map(({ member }) => member),
    pausedCount: targets.filter(({ member }) => isMemberPaused(member)).length,
    firstEmailCount: targets.reduce((sum, { firstStepKeys }) => sum + firstStepKeys.length, 0),
    hasFollowUpEmails: targets.some(({ hasFollowUpEmails }) => hasFollowUpEmails),
  };
}
