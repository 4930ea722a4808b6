import type { OutreachPlanStep } from '../model/plan';
import {
  contactLabels,
  earliestOf,
  formatContactSummary,
  isAwaitingApproval,
  isEmailStep,
  selectImmediateFirstStepKeys,
} from './plan-steps';

/** Texts and counts for the confirmation of an approval: of everything on a card, or of one step. */
export interface ApproveAllConfirmCopy {
  title: string;
  summary: string;
  timing: string | null;
  needsConfirm: boolean;
  /** First mails per contact, which can be sent immediately. The others keep their schedule. */
  immediateCount: number;
  immediateKeys: string[];
  immediateContacts: string[];
  emailCount: number;
  hasFollowUpEmails: boolean;
}

export const shouldConfirmApproveAll = (awaiting: number): boolean => awaiting > 1;

/** Names the recipients or, if no name is known, what else is approved. */
function summaryOf(awaiting: readonly OutreachPlanStep[], emails: readonly OutreachPlanStep[]): string {
  const count = emails.length ? `${emails.length} 封邮件` : `${awaiting.length} 项待审批内容`;
  const recipients = contactLabels(emails.length ? emails : awaiting);
  if (recipients.length) return `${count} · 收件人 ${formatContactSummary(recipients)}`;
  const others = awaiting.length - emails.length;
  return emails.length && others ? `${count}、${others} 项其他待审批` : count;
}

export function buildApproveAllConfirm({
  steps,
  plan = steps,
  timezone,
  now = new Date(),
}: {
  steps: readonly OutreachPlanStep[];
  /** Also the mails that are not approved now, if any could be sent before these. */
  plan?: readonly OutreachPlanStep[];
  timezone?: string | null;
  now?: Date;
}): ApproveAllConfirmCopy | null {
  const awaiting = steps.filter(isAwaitingApproval);
  if (!awaiting.length) return null;
  const emails = awaiting.filter(isEmailStep);
  const earliest = earliestOf(emails, timezone, now);
  const immediateKeys = selectImmediateFirstStepKeys(steps, plan, now);
  return {
    title: '全部批准',
    summary: summaryOf(awaiting, emails),
    timing:
      earliest &&
      (earliest.isPast
        ? `计划发送时间 ${earliest.clock}已过，批准后将尽快发送`
        : `最早 ${earliest.clock}按计划发送`),
    needsConfirm: shouldConfirmApproveAll(awaiting.length),
    immediateCount: immediateKeys.length,
    immediateKeys,
    immediateContacts: contactLabels(
      emails.filter(({ step_key }) => immediateKeys.includes(step_key?.trim() ?? '')),
    ),
    emailCount: emails.length,
    hasFollowUpEmails: emails.length > immediateKeys.length,
  };
}
