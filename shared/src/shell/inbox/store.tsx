import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { accountActions } from '@/core/auth/account-actions';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { InboxMessage, InboxMessageId } from './api';

const POLL_IDLE_MS = 15_000;
const POLL_OPEN_MS = 5000;

export const isInboxRoute = (path: string): boolean =>
  path === ROUTES.INBOX || path.startsWith(`${ROUTES.INBOX}/`);

const EMPTY = {
  unreadCount: 0,
  readCount: 0,
  unreadItems: [] as InboxMessage[],
  readItems: [] as InboxMessage[],
  /** From the last response. A new array each time, so that rejected notifications are retried. */
  unnotifiedItems: [] as InboxMessage[],
  /** True until the first load has ended. */
  loading: true,
  /** The last refresh failed, at least in part; the data is older. */
  failed: false,
};

/** The user's messages: the newest fifty unread and read ones. */
export interface InboxState extends Readonly<typeof EMPTY> {
  /** The number of mounted screens that need updates. */
  watchers: number;
  watch(): () => void;
  refresh(): Promise<void>;
  retry(): Promise<void>;
  markRead(ids: readonly InboxMessageId[]): Promise<void>;
  markAllRead(): Promise<void>;
  /** Raises a system notification for each; a click on one calls `open`. */
  surfaceUnnotified(messages: readonly InboxMessage[], open: (message: InboxMessage) => void): Promise<void>;
}

const inbox = defineAccountStore<InboxState>('InboxProvider', 'useInboxContext', (auth) => {
  const loadActions = accountActions(async () => (await import('./actions')).createActions(store, auth));
  const store: StoreApi<InboxState> = createStore((set) => ({
    ...EMPTY,
    watchers: 0,
    watch() {
      set(({ watchers }) => ({ watchers: watchers + 1 }));
      return () => set(({ watchers }) => ({ watchers: watchers - 1 }));
    },
    refresh: async () => (await loadActions()).refresh(),
    retry: async () => (await loadActions()).retry(),
    markRead: async (ids) => {
      if (ids.length) await (await loadActions()).mark({ ids });
    },
    markAllRead: async () => (await loadActions()).mark({ all_unread: true }),
    surfaceUnnotified: async (messages, open) => {
      if (messages.length) await (await loadActions()).surfaceUnnotified(messages, open);
    },
  }));

  /** Polls while the user is signed in and a screen watches, more often in the message centre. */
  function poll(): () => void {
    let period = 0;
    let timer: ReturnType<typeof setInterval> | undefined;
    const updateTimer = () => {
      const { isAuthenticated } = auth.getState();
      const shouldPoll = isAuthenticated && store.getState().watchers > 0;
      const isOpen = isInboxRoute(navigation.getCurrentRoute());
      const next = shouldPoll ? (isOpen ? POLL_OPEN_MS : POLL_IDLE_MS) : 0;
      if (next === period) return;
      period = next;
      clearInterval(timer);
      if (!isAuthenticated) store.setState(EMPTY);
      if (!period) return;
      const { refresh } = store.getState();
      void refresh();
      timer = setInterval(() => void refresh(), period);
    };
    updateTimer();
    const stops = [auth.subscribe(updateTimer), store.subscribe(updateTimer), subscribeRoute(updateTimer)];
    return () => {
      clearInterval(timer);
      for (const stop of stops) stop();
    };
  }
  return { store, follow: poll };
});
export const InboxProvider = inbox.Provider;
export const useInboxContext = inbox.useContext;
