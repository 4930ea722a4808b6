import { beijingTime } from '../mails/local-time';
import type { SentMail, StoredPlan, StoredStep } from '../records';
import { isOpen } from './status';
import { hasPersonalReply } from '../mails/status';

const recipientOf = ({ contact_name, contact_title, contact_email }: StoredStep): string =>
  contact_name && contact_title
    ? ` ${contact_name}（${contact_title}）`
    : ` ${contact_name || contact_email} `;

/** Summarises the outreach to a company: what happened last and what comes next. */
export function progressOf(
  { steps }: Pick<StoredPlan, 'steps'>,
  sent: readonly SentMail[],
): Partial<Record<'昨日' | '今日' | '策略', string>> {
  const [first] = steps;
  if (!first) return {};
  const answered = sent.findLast(hasPersonalReply);
  if (answered)
    return {
      今日: `${answered.contact_name || answered.contact_email} 回复了第 ${answered.sequence_no} 封邮件，等你亲自跟进。`,
      策略: '后面的邮件不再自动发出，先回答对方的问题。',
    };
  const next = steps.find(isOpen);
  const last = sent.at(-1);
  if (!next) return { 今日: '全部邮件已发出，正在等对方回复。' };
  const 策略 = `先用一个具体问题开场，${steps.length} 封邮件在两周内发完，收到回复就停下来交给你。`;
  if (!last) return { 今日: `已排好给${recipientOf(next)}的第 1 封开发信。`, 策略 };
  const reaction = last.failure_reason
    ? '没有发出去'
    : last.opened_at.length
      ? '对方已经打开'
      : '对方还没有打开';
  return {
    今日: `第 ${last.sequence_no} 封邮件${reaction}，下一封排在 ${beijingTime(next.scheduled_at).slice(5, 10)}。`,
    策略,
  };
}
