import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';

/** The page with the reply to one mail, or all replies, marked as read. */
export function withRepliesRead(
  page: OutreachEmailRecordsPage,
  readMail: OutreachEmailRecord | 'all',
): OutreachEmailRecordsPage {
  const { unread_reply_count = 0, status_counts } = page;
  const subtractRead = (count: number) => (readMail === 'all' ? 0 : Math.max(0, count - 1));
  return {
    ...page,
    unread_reply_count: subtractRead(unread_reply_count),
    status_counts: {
      ...status_counts,
      unread: subtractRead(status_counts?.['unread'] ?? unread_reply_count),
    },
    items: page.items.map((item) =>
      item.reply_unread && (readMail === 'all' || item.record_id === readMail.record_id)
        ? { ...item, reply_unread: false }
        : item,
    ),
  };
}

/** The ids for the request. `recordIds` must contain the step that sent the mail, not the mail's own id. */
export const toReplyIds = ({ step_id, reply_event_id }: OutreachEmailRecord) => ({
  recordIds: step_id ? [step_id] : [],
  eventIds: reply_event_id && reply_event_id > 0 ? [reply_event_id] : [],
});
