import type { MailReply, SentMail } from '../records';

type MailStatus = 'failed' | 'bounced' | 'replied' | 'opened' | 'delivered';

/** The replies of persons, not of programs. */
export const personalReplies = (mails: readonly SentMail[]): MailReply[] =>
  mails.flatMap(({ replies }) => replies).filter(({ is_auto_reply }) => !is_auto_reply);
export const hasPersonalReply = (mail: SentMail): boolean => personalReplies([mail]).length > 0;

const isDelivered = (mail: SentMail) => mail.failure_reason === null && mail.bounced_at === null;

/** The filters of the list; a mail can match several. */
export const MAIL_FILTERS = {
  failed: (mail: SentMail) => mail.failure_reason !== null,
  bounced: (mail: SentMail) => mail.bounced_at !== null,
  replied: (mail: SentMail) => mail.replies.length > 0,
  opened: (mail: SentMail) => mail.opened_at.length > 0,
  delivered: isDelivered,
  unopened: (mail: SentMail) => isDelivered(mail) && !mail.opened_at.length && !mail.replies.length,
  unread: (mail: SentMail) => mail.replies.some(({ is_read }) => !is_read),
} satisfies Record<string, (mail: SentMail) => boolean>;

/** The first matching state, in this order. */
export const mailStatusOf = (mail: SentMail): MailStatus =>
  (['failed', 'bounced', 'replied', 'opened'] as const).find((status) => MAIL_FILTERS[status](mail)) ??
  'delivered';

export type MailFilter = keyof typeof MAIL_FILTERS;
export const count = (sent: readonly SentMail[], name: MailFilter): number =>
  sent.filter(MAIL_FILTERS[name]).length;

export const countMails = (mails: readonly SentMail[]) => ({
  sent: mails.length,
  opened: count(mails, 'opened'),
  replied: count(mails, 'replied'),
  bounced: count(mails, 'bounced'),
});

/** Groups the mails by this field, in ascending order. */
export function groupMails(mails: readonly SentMail[], key: 'sequence_no' | 'company_basic_id') {
  const values = [...new Set(mails.map((mail) => mail[key]))].toSorted((a, b) => a - b);
  return values.map((value) => mails.filter((mail) => mail[key] === value));
}
