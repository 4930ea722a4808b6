import { beijingTime } from '../mails/local-time';
import { hasPersonalReply } from '../mails/status';
import type { SentMail, StoredPlan, StoredStep } from '../records';
import { MAIL_POINTS } from './sending';
import { isOpen } from './status';

function sendingTimeOf({ send_now_since, is_approved, scheduled_at }: StoredStep): string {
  if (send_now_since) return '即将发出';
  return is_approved ? `排在 ${beijingTime(scheduled_at).slice(5, 10)}` : '等你批准';
}

/** The assistant's notes about a company: what happens now, and its strategy. Empty until the mails are written. */
export function progressOf(
  { steps }: Pick<StoredPlan, 'steps'>,
  sent: readonly SentMail[],
): Partial<Record<'今日' | '策略', string>> {
  if (!steps.length) return {};
  const answered = sent.findLast(hasPersonalReply);
  if (answered)
    return {
      今日: `${answered.contact_name || answered.contact_email} 回复了第 ${answered.sequence_no} 封邮件，等你亲自跟进。`,
    };
  const next = steps.find(isOpen);
  return {
    今日: next
      ? `下一封邮件${sendingTimeOf(next)}，写给 ${next.contact_name || next.contact_email}。`
      : '全部邮件已发出，正在等对方回复。',
    策略: `${steps.length} 封邮件在两周内发完，每封 ${MAIL_POINTS} 小鱼干；收到回复就停下来交给你。`,
  };
}
