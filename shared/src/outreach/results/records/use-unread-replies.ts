import { useEffect, useEffectEvent } from 'react';
import { readWithRetries } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { useReading, type Reading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { getOutreachEmailUnreadCount, markOutreachEmailRepliesRead } from '../../calls/results';
import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';
import { readReplies, withoutUnread } from './mark-read';

/**
 * How many replies nobody has read yet, and marking them as read.
 * @param list the mails on show, which say it too
 * @param listKey another one with each list
 */
export function useUnreadReplies<Page extends OutreachEmailRecordsPage>(
  list: Reading<Page>,
  listKey: string,
  onCount: (count: number) => void,
) {
  const toast = useToast();
  // Nothing on the screen says that nobody could tell: it would look as if no customer had answered.
  const unread = useReading(
    ['outreach', 'unread replies'],
    () => readWithRetries(getOutreachEmailUnreadCount),
    {
      // An older answer would bring unread replies back.
      discardOnClose: true,
    },
  );
  const count = unread.data?.unread_count ?? null;
  const tell = useEffectEvent(onCount);
  useEffect(() => {
    if (count !== null) tell(count);
  }, [count]);
  const latestKey = useLatest(listKey);

  /** The answer to a change tells the number too, also where it could not be read before. */
  const counted = (told: { unread_count: number }) =>
    unread.data ? unread.change(() => told) : void unread.retry();
  const markInList = (which: (page: Page) => Parameters<typeof withoutUnread>[1]) =>
    list.change((page) => ({ ...page, ...withoutUnread(page, which(page)) }));

  async function markRead(record: OutreachEmailRecord): Promise<void> {
    if (!record.reply_unread) return;
    const isSame = ({ record_id, reply_event_id, reply_unread }: OutreachEmailRecord) =>
      reply_unread && record_id === record.record_id && reply_event_id === record.reply_event_id;
    markInList(() => [record]);
    unread.change(({ unread_count }) => ({ unread_count: Math.max(0, unread_count - 1) }));
    const { error, data } = await markOutreachEmailRepliesRead(readReplies([record]));
    if (error !== undefined) return;
    counted(data);
    // A list that was read meanwhile did not know it yet.
    markInList(({ items }) => items.filter(isSame).slice(0, 1));
  }

  async function markAllRead(): Promise<void> {
    // A reply that nobody has been told of yet would never be looked at.
    const latest = await readBefore(getOutreachEmailUnreadCount);
    if (latest.error !== undefined) return toast.showErrorNotice(latest, { onRetry: markAllRead });
    const fresh = latest.data.unread_count - (count ?? Infinity);
    if (fresh > 0) {
      void Promise.all([list.retry(), unread.retry()]);
      toast.warning(`刚又收到 ${fresh} 封新回复，还没有标为已读，请先看一下`);
      return;
    }
    const [before, unreadBefore] = [list.data, unread.data];
    markInList(() => 'all');
    unread.change(() => ({ unread_count: 0 }));
    const { error, data } = await markOutreachEmailRepliesRead({ markAll: true });
    if (error === undefined) return counted(data);
    if (before && latestKey.current === listKey) list.change(() => before);
    if (unreadBefore) unread.change(() => unreadBefore);
    toast.error('标记已读失败');
  }
  return { count, retry: unread.retry, markRead, markAllRead };
}
