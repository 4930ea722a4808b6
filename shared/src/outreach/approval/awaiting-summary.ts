import type { OutreachPlanStep } from '../model/plan';
import {
  contactLabels,
  earliestOf,
  formatContactSummary,
  isEmailStep,
  selectImmediateFirstStepKeys,
} from './plan-steps';

/** Describes steps that await approval, for the confirmation dialog. */
export function summarizeAwaitingSteps(
  steps: readonly OutreachPlanStep[],
  timezone: string | null | undefined,
  now = new Date(),
) {
  const emails = steps.filter(isEmailStep);
  const recipients = contactLabels(emails.length ? emails : steps);
  const others = steps.length - emails.length;
  const head = emails.length ? `${emails.length} 封邮件` : `${steps.length} 项待审批内容`;
  const more = emails.length && others ? `、${others} 项其他待审批` : '';
  const first = earliestOf(emails, timezone, now);
  const immediateCount = selectImmediateFirstStepKeys(steps).length;
  return {
    summary: head + (recipients.length ? ` · 收件人 ${formatContactSummary(recipients)}` : more),
    timing:
      first &&
      (first.isPast ? `计划发送时间 ${first.clock}已过，批准后将尽快发送` : `最早 ${first.clock}按计划发送`),
    emailCount: emails.length,
    /** First mails per contact, which can be sent immediately. The others keep their schedule. */
    immediateCount,
    hasFollowUpEmails: emails.length > immediateCount,
  };
}
