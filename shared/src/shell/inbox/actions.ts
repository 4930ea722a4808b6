import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { isHandoffSessionActive } from '@/core/session';
import { notifyViewSessionReadonly } from '@/core/session/handoff-notices';
import { showGlobalErrorNotice } from '@/design/theme';
import { isInboxPoolRefreshEvent } from '@/outreach/inbox-events';
import { OUTREACH_POOL_REFRESH_EVENT } from '@/outreach/events';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { listInboxMessages, markInboxMessagesRead, type InboxMessage, type InboxMessageId } from './api';
import type { InboxState } from './store';
import { createInboxNotifier } from './surface-unnotified';

/** Returns the old list if both are equal, so that a poll without changes re-renders nothing. */
const reuseIfEqual = (old: InboxMessage[], next: InboxMessage[]): InboxMessage[] =>
  JSON.stringify(old) === JSON.stringify(next) ? old : next;

const listUnread = () => listInboxMessages({ status: 'unread', pageSize: 50 });

export function createActions(store: StoreApi<InboxState>, auth: StoreApi<AuthContextValue>) {
  let knownIds: Set<InboxMessageId> | null = null;
  let currentRefresh: Promise<void> | null = null;
  let nextRefresh: Promise<void> | null = null;
  const messageLoad = latestRun();

  /** Refreshes what new messages affect: background work changes companies and costs points. */
  function notifyAboutNewMessages(items: readonly InboxMessage[]): void {
    const previousIds = knownIds;
    knownIds = new Set(items.map(({ id }) => id));
    const newMessages = previousIds ? items.filter(({ id }) => !previousIds.has(id)) : [];
    if (newMessages.some(({ event_key }) => isInboxPoolRefreshEvent(event_key)))
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    // Customers show whether they have a report.
    if (newMessages.some(({ event_key }) => event_key === 'background_check'))
      emitCrossPlatformEvent('customer:refreshCompanies', {});
    if (newMessages.length) emitCrossPlatformEvent('credit_done', {});
  }

  const isSignedIn = () => auth.getState().isAuthenticated;

  async function load(): Promise<void> {
    if (!isSignedIn()) return;
    const isCurrent = messageLoad.start();
    const [unread, read] = await Promise.all([
      listUnread(),
      listInboxMessages({ status: 'read', pageSize: 50 }),
    ]);
    const { watchers, unreadItems, readItems } = store.getState();
    if (!isCurrent() || !isSignedIn() || !watchers) return;
    if (unread.error === undefined) notifyAboutNewMessages(unread.data.items);
    store.setState({
      loading: false,
      failed: unread.error !== undefined || read.error !== undefined,
      ...(unread.error === undefined && {
        unreadCount: unread.data.unread_count,
        unreadItems: reuseIfEqual(unreadItems, unread.data.items),
        unnotifiedItems: unread.data.unnotified_items,
      }),
      ...(read.error === undefined && {
        readCount: read.data.total,
        readItems: reuseIfEqual(readItems, read.data.items),
      }),
    });
  }

  /**
   * Runs one refresh at a time. A call during a refresh gets the next one, since the current one may have read
   * before the caller's change.
   */
  function refresh(): Promise<void> {
    if (currentRefresh) {
      nextRefresh ??= currentRefresh.then(() => {
        nextRefresh = null;
        return refresh();
      });
      return nextRefresh;
    }
    const started = load().finally(() => {
      if (currentRefresh === started) currentRefresh = null;
    });
    currentRefresh = started;
    return started;
  }

  /** For the user's own press: does not wait for a refresh that may never be answered. */
  function retry(): Promise<void> {
    currentRefresh = null;
    return refresh();
  }

  async function mark(body: Parameters<typeof markInboxMessagesRead>[0]): Promise<void> {
    if (isHandoffSessionActive()) return notifyViewSessionReadonly();
    const response = await markInboxMessagesRead(body);
    if (response.error) showGlobalErrorNotice(response, { fallback: '标记已读失败' });
    await refresh();
  }

  return { refresh, retry, mark, surfaceUnnotified: createInboxNotifier() };
}
