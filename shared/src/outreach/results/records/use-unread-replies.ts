import { useEffect, useEffectEvent } from 'react';
import { readWithRetries } from '@/core/http/lost-response';
import { readBeforeAction } from '@/core/http/read-before-action';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { getOutreachEmailUnreadCount, markOutreachEmailRepliesRead } from '../../calls/results';
import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../../model/email-record';
import { markAllRepliesRead, markReplyRead, toReplyIds } from './mark-read';

/**
 * Counts unread replies and marks them as read, also in the visible list.
 * @param listKey changes with each query of the list
 */
export function useUnreadReplies<Page extends OutreachEmailRecordsPage>(
  list: Reading<Page>,
  listKey: string,
  onCount: (count: number) => void,
) {
  const toast = useToast();
  // Retries, since the screen shows no error here: a failure would look as if there were no replies.
  const unread = useReading(
    ['outreach', 'unread replies'],
    () => readWithRetries(getOutreachEmailUnreadCount),
    {
      // Replies may be read on another device while this screen is closed.
      discardOnClose: true,
    },
  );
  const count = loadedData(unread)?.unread_count ?? null;
  const notifyCount = useEffectEvent(onCount);
  useEffect(() => {
    if (count !== null) notifyCount(count);
  }, [count]);
  const latestKey = useLatest(listKey);

  /** Applies the count from a response; loads it if there is none to change yet. */
  const applyCount = (result: { unread_count: number }) =>
    loadedData(unread) ? unread.change(() => result) : void unread.retry();

  async function markRead(record: OutreachEmailRecord): Promise<void> {
    if (!record.reply_unread) return;
    const markInList = () => list.change((page) => markReplyRead(page, record));
    markInList();
    unread.change(({ unread_count }) => ({ unread_count: Math.max(0, unread_count - 1) }));
    const { error, data } = await markOutreachEmailRepliesRead(toReplyIds(record));
    // Not undone after a failure, since the user has read the reply.
    if (error !== undefined) return;
    applyCount(data);
    // A list loaded in the meantime may still show the reply as unread.
    markInList();
  }

  /** `confirmedCount` is the number that the user was asked about. */
  async function markAllRead(confirmedCount: number): Promise<void> {
    // There may be more by now: new ones, or ones that the filter hid while the total was unknown. They must not be marked: the user
    // would never notice them.
    const latest = await readBeforeAction(getOutreachEmailUnreadCount);
    if (latest.error !== undefined)
      return toast.showErrorNotice(latest, { onRetry: () => markAllRead(confirmedCount) });
    const { unread_count } = latest.data;
    if (unread_count > confirmedCount) {
      void Promise.all([list.retry(), unread.retry()]);
      toast.warning(`现在共有 ${unread_count} 条未读回复，都还没有标为已读，请先看一下`);
      return;
    }
    const [pageBefore, unreadBefore] = [loadedData(list), loadedData(unread)];
    list.change(markAllRepliesRead);
    unread.change(() => ({ unread_count: 0 }));
    const { error, data } = await markOutreachEmailRepliesRead({ markAll: true });
    if (error === undefined) return applyCount(data);
    // Undo, unless the list shows another query by now.
    if (pageBefore && latestKey.current === listKey) list.change(() => pageBefore);
    if (unreadBefore) unread.change(() => unreadBefore);
    toast.error('标记已读失败');
  }
  return { count, retry: unread.retry, markRead, markAllRead };
}
