import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';

/** Marks the replies of the matching mails as read; `count` is subtracted from the page's counts. */
function markRead<Page extends OutreachEmailRecordsPage>(
  page: Page,
  isMatch: (mail: OutreachEmailRecord) => boolean,
  count: number,
): Page {
  const { unread_reply_count = 0, status_counts } = page;
  const subtract = (unread: number) => Math.max(0, unread - count);
  return {
    ...page,
    unread_reply_count: subtract(unread_reply_count),
    status_counts: { ...status_counts, unread: subtract(status_counts?.['unread'] ?? unread_reply_count) },
    items: page.items.map((mail) => (isMatch(mail) ? { ...mail, reply_unread: false } : mail)),
  };
}

export const markAllRepliesRead = <Page extends OutreachEmailRecordsPage>(page: Page): Page =>
  markRead(page, () => true, Infinity);

/** Marks one reply as read if the page shows it as unread. A newer reply to the same mail stays unread. */
export function markReplyRead<Page extends OutreachEmailRecordsPage>(
  page: Page,
  { record_id, reply_event_id }: OutreachEmailRecord,
): Page {
  const isMatch = (mail: OutreachEmailRecord) =>
    mail.reply_unread === true && mail.record_id === record_id && mail.reply_event_id === reply_event_id;
  return page.items.some(isMatch) ? markRead(page, isMatch, 1) : page;
}

/** The ids for the request. `recordIds` must contain the step that sent the mail, not the mail's own id. */
export const toReplyIds = ({ step_id, reply_event_id }: OutreachEmailRecord) => ({
  recordIds: step_id ? [step_id] : [],
  eventIds: reply_event_id && reply_event_id > 0 ? [reply_event_id] : [],
});
