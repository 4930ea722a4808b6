import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';

/** The page once these replies have been read. */
export function withoutUnread(
  page: OutreachEmailRecordsPage,
  read: readonly OutreachEmailRecord[] | 'all',
): OutreachEmailRecordsPage {
  const { unread_reply_count = 0, status_counts } = page;
  const lower = (count: number) => (read === 'all' ? 0 : Math.max(0, count - read.length));
  const ids = new Set(read === 'all' ? [] : read.map(({ record_id }) => record_id));
  return {
    ...page,
    unread_reply_count: lower(unread_reply_count),
    status_counts: { ...status_counts, unread: lower(status_counts?.['unread'] ?? unread_reply_count) },
    items: page.items.map((item) =>
      item.reply_unread && (read === 'all' || ids.has(item.record_id))
        ? { ...item, reply_unread: false }
        : item,
    ),
  };
}

/** What the service is told: by the steps that sent the mails, and by the replies. */
export const readReplies = (records: readonly OutreachEmailRecord[]) => ({
  recordIds: records.flatMap(({ step_id }) => (step_id ? [step_id] : [])),
  eventIds: records.flatMap(({ reply_event_id }) =>
    typeof reply_event_id === 'number' && reply_event_id > 0 ? [reply_event_id] : [],
  ),
});
