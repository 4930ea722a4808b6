import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { showGlobalErrorNotice } from '@/design/theme';
import { isInboxPoolRefreshEvent } from '@/outreach/inbox-events';
import { OUTREACH_POOL_REFRESH_EVENT } from '@/outreach/events';
import { emitCrossPlatformEvent } from '@/platform/events';
import { listInboxMessages, markInboxMessagesRead, type InboxMessage, type InboxMessageId } from './api';
import type { InboxState } from './store';
import { createInboxNotifier } from './surface-unnotified';

/** The old list where the new one says the same, so that a poll without news redraws nothing. */
const keepSame = (old: InboxMessage[], next: InboxMessage[]): InboxMessage[] =>
  JSON.stringify(old) === JSON.stringify(next) ? old : next;

export function createLoads(store: StoreApi<InboxState>, auth: StoreApi<AuthContextValue>) {
  let seen: Set<InboxMessageId> | null = null;
  let running: Promise<void> | null = null;
  let next: Promise<void> | null = null;

  /** Messages tell of work that went on without the user: it has changed companies, and it was paid for. */
  function announceNews(items: readonly InboxMessage[]): void {
    const before = seen;
    seen = new Set(items.map(({ id }) => id));
    const news = before ? items.filter(({ id }) => !before.has(id)) : [];
    if (news.some(({ event_key }) => isInboxPoolRefreshEvent(event_key)))
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    // Customers say whether there is a report on them.
    if (news.some(({ event_key }) => event_key === 'background_check'))
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    if (news.length) emitCrossPlatformEvent('credit_done', {});
  }

  const isSignedIn = () => auth.getState().isAuthenticated;

  async function load(): Promise<void> {
    if (!isSignedIn()) return;
    const [unread, read] = await Promise.all([
      listInboxMessages({ status: 'unread', pageSize: 50 }),
      listInboxMessages({ status: 'read', pageSize: 50 }),
    ]);
    const { watchers, unreadItems, readItems } = store.getState();
    if (!isSignedIn() || !watchers) return;
    if (unread.error === undefined) announceNews(unread.data.items);
    store.setState({
      loading: false,
      failed: unread.error !== undefined || read.error !== undefined,
      ...(unread.error === undefined && {
        unreadCount: unread.data.unread_count,
        unreadItems: keepSame(unreadItems, unread.data.items),
        unnotifiedItems: unread.data.unnotified_items ?? [],
      }),
      ...(read.error === undefined && {
        readCount: read.data.total,
        readItems: keepSame(readItems, read.data.items),
      }),
    });
  }

  /** One at a time. Who asks while one runs gets the next: the running one may have read before their change. */
  function refresh(): Promise<void> {
    if (running) {
      next ??= running.then(() => {
        next = null;
        return refresh();
      });
      return next;
    }
    running = load().finally(() => {
      running = null;
    });
    return running;
  }

  async function mark(body: Parameters<typeof markInboxMessagesRead>[0]): Promise<void> {
    const answer = await markInboxMessagesRead(body);
    if (answer.error) showGlobalErrorNotice(answer, { fallback: '标记已读失败' });
    await refresh();
  }

  return { refresh, mark, surfaceUnnotified: createInboxNotifier() };
}
