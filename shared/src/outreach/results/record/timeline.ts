import type { EmailRecordOpenEvent, OutreachEmailRecord, OutreachEmailReply } from '../../model/email-record';
import { getReplies } from './replies';
import { hasFailed } from './status';
import { formatEmailRecordTime, parseIsoTime } from './time';

/** Mail clients can load a mail several times for one opening. */
const OPEN_DEBOUNCE_MS = 5 * 60 * 1000;

/** Merges openings within the debounce time; returns the earliest first. */
function debounceOpenEvents(events: readonly EmailRecordOpenEvent[]): EmailRecordOpenEvent[] {
  let last: number | null = null;
  return events
    .toSorted((a, b) => (parseIsoTime(a.at) ?? 0) - (parseIsoTime(b.at) ?? 0))
    .filter(({ at }) => {
      const time = parseIsoTime(at);
      if (last !== null && time !== null && time - last <= OPEN_DEBOUNCE_MS) return false;
      last = time ?? last;
      return true;
    });
}

interface NodeBase {
  /** Unique within one mail. */
  id: string;
  timeText: string;
  timestampMs: number;
}
export type EmailSessionTimelineNode = NodeBase &
  (
    | { kind: 'outbound'; title: string }
    | { kind: 'failed'; failureReason: string }
    | { kind: 'opened'; title: string; openEvents: EmailRecordOpenEvent[] }
    | { kind: 'reply'; title: string; reply: OutreachEmailReply; replyIndex: number; isUnread: boolean }
    | { kind: 'bounced'; bounceReason: string }
  );
export type TimelineOrder = 'desc' | 'asc';

/** Builds the timeline of one mail. */
export function buildEmailSessionTimelineNodes(
  record: OutreachEmailRecord,
  order: TimelineOrder,
): EmailSessionTimelineNode[] {
  const { sent_at, opened_count = 0, replied_at } = record;
  const sent = parseIsoTime(sent_at) ?? 0;
  /** Events without a time are sorted shortly after the sending. */
  const resolveTimes = (at: string | null | undefined, offsetMs: number) => ({
    timeText: formatEmailRecordTime(at),
    timestampMs: parseIsoTime(at) ?? sent + offsetMs,
  });
  // In the order in which they happen, which counts for equal times.
  const nodes: EmailSessionTimelineNode[] = [
    { id: 'outbound', kind: 'outbound', title: '开发信原文', ...resolveTimes(sent_at, 0) },
  ];
  if (hasFailed(record))
    nodes.push({
      id: 'failed',
      kind: 'failed',
      failureReason: record.failure_reason?.trim() ?? '',
      ...resolveTimes(sent_at, 0),
    });
  const openEvents = debounceOpenEvents((record.events ?? []).filter(({ type }) => type === 'mail_opened'));
  if (opened_count > 0 || openEvents.length)
    nodes.push({
      id: 'opened',
      kind: 'opened',
      title: `客户查看邮件（累计 ${openEvents.length || opened_count} 次）`,
      openEvents,
      ...resolveTimes(openEvents.at(-1)?.at || record.last_opened_at, 1),
    });
  const replies = record.replied ? getReplies(record) : [];
  for (const [replyIndex, reply] of replies.entries())
    nodes.push({
      id: `reply-${replyIndex}`,
      kind: 'reply',
      title: reply.is_auto_reply ? '客户自动回复' : '客户回复',
      reply,
      replyIndex,
      isUnread: record.reply_unread === true && replyIndex === replies.length - 1,
      ...resolveTimes(reply.received_at || replied_at, 2 + replyIndex),
    });
  if (record.bounced)
    nodes.push({
      id: 'bounced',
      kind: 'bounced',
      bounceReason: record.bounce_reason?.trim() ?? '',
      ...resolveTimes(record.bounced_at || sent_at, 1),
    });
  const earliestFirst = nodes.toSorted((a, b) => a.timestampMs - b.timestampMs);
  return order === 'asc' ? earliestFirst : earliestFirst.toReversed();
}
