import { createStore, type StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { showGlobalErrorNotice } from '@/design/theme';
import { isInboxPoolRefreshEvent } from '@/outreach/inbox-events';
import { OUTREACH_POOL_REFRESH_EVENT } from '@/outreach/events';
import { emitCrossPlatformEvent } from '@/platform/events';
import { listInboxMessages, markInboxMessagesRead, type InboxMessage, type InboxMessageId } from './api';
import { createInboxNotifier } from './surface-unnotified';

const EMPTY = {
  unreadCount: 0,
  readCount: 0,
  unreadItems: [] as InboxMessage[],
  readItems: [] as InboxMessage[],
  /** Of the last answer, and new with each: whoever raises notifications tries those again that were refused. */
  unnotifiedItems: [] as InboxMessage[],
  /** Until the first answer. */
  loading: true,
  /** The last refresh failed, in whole or in part; what stands here is older. */
  failed: false,
};

/** The user's messages: the newest fifty unread and read ones. */
export interface InboxState extends Readonly<typeof EMPTY> {
  /** How many screens want to be kept up to date. */
  watchers: number;
  watch(): () => void;
  refresh(): Promise<void>;
  markRead(ids: readonly InboxMessageId[]): Promise<void>;
  markAllRead(): Promise<void>;
  surfaceUnnotified: ReturnType<typeof createInboxNotifier>;
}

/** The old list where the new one says the same, so that a poll without news redraws nothing. */
const keepSame = (old: InboxMessage[], next: InboxMessage[]): InboxMessage[] =>
  JSON.stringify(old) === JSON.stringify(next) ? old : next;

export function createInboxStore(auth: StoreApi<AuthContextValue>): StoreApi<InboxState> {
  let seen: Set<InboxMessageId> | null = null;
  let running: Promise<void> | null = null;
  let next: Promise<void> | null = null;

  function announcePoolChanges(items: readonly InboxMessage[]): void {
    const before = seen;
    seen = new Set(items.map(({ id }) => id));
    if (before && items.some(({ id, event_key }) => !before.has(id) && isInboxPoolRefreshEvent(event_key)))
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
  }

  const isSignedIn = () => auth.getState().isAuthenticated;

  async function load(): Promise<void> {
    if (!isSignedIn()) {
      seen = null;
      return store.setState(EMPTY);
    }
    const [unread, read] = await Promise.all([
      listInboxMessages({ status: 'unread', pageSize: 50 }),
      listInboxMessages({ status: 'read', pageSize: 50 }),
    ]);
    const { watchers, unreadItems, readItems } = store.getState();
    if (!isSignedIn() || !watchers) return;
    if (unread) announcePoolChanges(unread.items);
    store.setState({
      loading: false,
      failed: !unread || !read,
      ...(unread && {
        unreadCount: unread.unread_count,
        unreadItems: keepSame(unreadItems, unread.items),
        unnotifiedItems: unread.unnotified_items ?? [],
      }),
      ...(read && { readCount: read.total, readItems: keepSame(readItems, read.items) }),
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

  const store = createStore<InboxState>((set) => ({
    ...EMPTY,
    watchers: 0,
    watch() {
      set(({ watchers }) => ({ watchers: watchers + 1 }));
      return () => set(({ watchers }) => ({ watchers: watchers - 1 }));
    },
    refresh,
    markRead: async (ids) => {
      if (ids.length) await mark({ ids });
    },
    markAllRead: () => mark({ all_unread: true }),
    surfaceUnnotified: createInboxNotifier(),
  }));
  return store;
}
