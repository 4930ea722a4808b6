import type { OutreachPlanStep } from '../model/plan';
import {
  contactLabels,
  earliestOf,
  formatContactSummary,
  isAwaitingApproval,
  isEmailStep,
  selectImmediateFirstStepKeys,
} from './plan-steps';

/** Texts and counts for the confirmation before all pending steps of a plan are approved. */
export interface ApproveAllConfirmCopy {
  title: string;
  summary: string;
  timing: string | null;
  needsConfirm: boolean;
  /** First mails per contact, which can be sent immediately. The others keep their schedule. */
  immediateCount: number;
  immediateContacts: string[];
  emailCount: number;
  hasFollowUpEmails: boolean;
}

export const shouldConfirmApproveAll = (awaiting: number): boolean => awaiting > 1;

export function buildApproveAllConfirm({
  steps,
  timezone,
  now = new Date(),
}: {
  steps: readonly OutreachPlanStep[];
  timezone?: string | null;
  now?: Date;
}): ApproveAllConfirmCopy | null {
  const awaiting = steps.filter(isAwaitingApproval);
  if (!awaiting.length) return null;
  const emails = awaiting.filter(isEmailStep);
  const recipients = contactLabels(emails.length ? emails : awaiting);
  const others = awaiting.length - emails.length;
  const head = emails.length ? `${emails.length} 封邮件` : `${awaiting.length} 项待审批内容`;
  const more = emails.length && others ? `、${others} 项其他待审批` : '';
  const first = earliestOf(emails, timezone, now);
  const immediate = selectImmediateFirstStepKeys(awaiting);
  return {
    title: '全部批准',
    summary: head + (recipients.length ? ` · 收件人 ${formatContactSummary(recipients)}` : more),
    timing:
      first &&
      (first.isPast ? `计划发送时间 ${first.clock}已过，批准后将尽快发送` : `最早 ${first.clock}按计划发送`),
    needsConfirm: shouldConfirmApproveAll(awaiting.length),
    immediateCount: immediate.length,
    immediateContacts: contactLabels(
      emails.filter(({ step_key }) => immediate.includes(step_key?.trim() ?? '')),
    ),
    emailCount: emails.length,
    hasFollowUpEmails: emails.length > immediate.length,
  };
}
