import type { SentMail } from '../records';
import { MAIL_FILTERS } from './status';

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
export function groupMails(
  mails: readonly SentMail[],
  key: 'sequence_no' | 'company_basic_id',
): SentMail[][] {
  const values = [...new Set(mails.map((mail) => mail[key]))].toSorted((a, b) => a - b);
  return values.map((value) => mails.filter((mail) => mail[key] === value));
}
