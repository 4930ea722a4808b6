import type { World } from '../core';
import { mails as sentMails, withoutFuture } from '../outreach/mails/mails';
import { SENT, type Mail, type MailAccount } from './records';

/** Mails that outreach assistants sent from this mailbox, and the replies; they also appear in the mailbox itself. */
export function outreachMails(world: World, { email }: MailAccount): Partial<Mail>[] {
  const own = world
    .get(sentMails)
    .filter(({ sender_email, failure_reason }) => sender_email === email && !failure_reason)
    .map((mail) => withoutFuture(world, mail));
  return [
    ...own.map(({ id, subject, body_html, sent_at }) => ({
      folder: SENT,
      outreach_id: id,
      from: email,
      subject,
      body_html,
      date: sent_at,
      is_seen: true,
    })),
    ...own.flatMap(({ contact_name, contact_email, subject, replies }) =>
      replies.map(({ event_id, at, text, html, is_read }) => ({
        outreach_id: event_id,
        from: contact_name ? `"${contact_name}" <${contact_email}>` : contact_email,
        subject: `Re: ${subject}`,
        ...(html ? { body_html: html } : { body_text: text }),
        date: at,
        is_seen: is_read,
      })),
    ),
  ];
}
