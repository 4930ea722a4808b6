import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { onReturn } from '@/platform/on-return';
import { accountActions } from '@/core/auth/account-actions';
import { BACKGROUND_CHECK_QUOTA_REFRESH_EVENT } from './events';
import type {
  BackgroundCheckQuota,
  NotifyMessage,
  MemberAccount,
  MemberType,
  WechatSubscription,
} from './types';

/** Points and membership of the user, for all screens with paid actions. */
export interface CreditState {
  credit: number;
  /** Whether the account has been loaded at least once. */
  creditLoaded: boolean;
  /** The last attempt to load the account failed; known data stays. */
  creditFailed: boolean;
  account: MemberAccount | null;
  memberType: MemberType;
  /** The latest subscription, which may have ended. */
  wechatSubscription: WechatSubscription | null;
  quotaEnabled: boolean;
  quotaPoints: number;
  /** Negative if the quota was exceeded. */
  remainingQuota: number;
  backgroundCheckQuota: BackgroundCheckQuota | null;
  backgroundCheckQuotaFailed: boolean;
  notifyMessages: NotifyMessage[];
  /** The surveys that the user has answered; null until loaded. */
  questionnaireRecords: unknown[] | null;
  /** Returns false if the service failed to delete the notice, which then stays. */
  readNotifyMessage(id: number): Promise<boolean>;
  clearNotifyMessages(): void;
  /** These return false on failure and keep the previous data. */
  refreshCredit(): Promise<boolean>;
  refreshNotifyMessages(): Promise<boolean>;
  refreshBackgroundCheckQuota(): Promise<boolean>;
}

const credit = defineAccountStore<CreditState>('a CreditProvider', 'useCreditContext', (auth) => {
  const loadActions = accountActions(async () => (await import('./actions')).createActions(store, auth));
  const store: StoreApi<CreditState> = createStore((set) => ({
    credit: 0,
    creditLoaded: false,
    creditFailed: false,
    account: null,
    memberType: 'free',
    wechatSubscription: null,
    quotaEnabled: false,
    quotaPoints: 0,
    remainingQuota: 0,
    backgroundCheckQuota: null,
    backgroundCheckQuotaFailed: false,
    notifyMessages: [],
    questionnaireRecords: null,
    readNotifyMessage: async (id) => (await loadActions()).readNotifyMessage(id),
    clearNotifyMessages: () => set({ notifyMessages: [] }),
    refreshCredit: async () => (await loadActions()).refreshCredit(),
    refreshNotifyMessages: async () => (await loadActions()).refreshNotifyMessages(),
    refreshBackgroundCheckQuota: async () => (await loadActions()).refreshBackgroundCheckQuota(),
  }));
  const { refreshCredit, refreshNotifyMessages, refreshBackgroundCheckQuota } = store.getState();
  return {
    store,
    async load() {
      const done = await Promise.all([
        refreshCredit(),
        refreshNotifyMessages(),
        refreshBackgroundCheckQuota(),
      ]);
      return done.every(Boolean);
    },
    follow(reload) {
      const refresh = async () => {
        const done = await Promise.all([refreshCredit(), refreshBackgroundCheckQuota()]);
        // Retries until it succeeds: users who see the old balance after paying might pay again.
        if (!done.every(Boolean)) reload();
      };
      const stop = subscribeCrossPlatformEvents({
        credit_done: () => void refresh(),
        [BACKGROUND_CHECK_QUOTA_REFRESH_EVENT]: () => void refreshBackgroundCheckQuota(),
      });
      // Points may have been spent or bought in another window or on the phone.
      const stopOnReturn = onReturn(() => {
        void refresh();
        // The survey opens in the browser.
        void refreshNotifyMessages();
      });
      return () => {
        stop();
        stopOnReturn();
      };
    },
  };
});
export const CreditProvider = credit.Provider;
export const useCreditContext = credit.useContext;
/** The store itself, for reading inside callbacks. */
export const useCreditStore = credit.useStoreApi;
/** The store itself, or undefined outside its provider. */
export const useOptionalCreditStore = credit.useOptionalStoreApi;
