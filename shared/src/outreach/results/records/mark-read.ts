import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';

/** Marks replies as read in a page of mails and updates its counts. */
export function markRepliesRead(
  page: OutreachEmailRecordsPage,
  readRecords: readonly OutreachEmailRecord[] | 'all',
): OutreachEmailRecordsPage {
  const { unread_reply_count = 0, status_counts } = page;
  const subtractRead = (count: number) =>
    readRecords === 'all' ? 0 : Math.max(0, count - readRecords.length);
  const ids = new Set(readRecords === 'all' ? [] : readRecords.map(({ record_id }) => record_id));
  return {
    ...page,
    unread_reply_count: subtractRead(unread_reply_count),
    status_counts: {
      ...status_counts,
      unread: subtractRead(status_counts?.['unread'] ?? unread_reply_count),
    },
    items: page.items.map((item) =>
      item.reply_unread && (readRecords === 'all' || ids.has(item.record_id))
        ? { ...item, reply_unread: false }
        : item,
    ),
  };
}

/** The ids for the request. `recordIds` must contain the steps that sent the mails, not the mails' own ids. */
export const toReplyIds = (records: readonly OutreachEmailRecord[]) => ({
  recordIds: records.flatMap(({ step_id }) => (step_id ? [step_id] : [])),
  eventIds: records.flatMap(({ reply_event_id }) =>
    typeof reply_event_id === 'number' && reply_event_id > 0 ? [reply_event_id] : [],
  ),
});
