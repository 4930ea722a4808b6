import type { SentMail } from '../records';

type MailStatus = 'failed' | 'bounced' | 'replied' | 'opened' | 'delivered';

/** Whether a person has replied, not only a program. */
export const hasPersonalReply = ({ replies }: SentMail): boolean =>
  replies.some(({ is_auto_reply }) => !is_auto_reply);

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
