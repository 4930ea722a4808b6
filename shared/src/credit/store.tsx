import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { onReturn } from '@/platform/on-return';
import { onFirstUse } from '@/platform/on-first-use';
import { BACKGROUND_CHECK_QUOTA_REFRESH_EVENT } from './events';
import type {
  BackgroundCheckQuota,
  NotifyMessage,
  MemberAccount,
  MemberType,
  WechatSubscription,
} from './types';

export type * from './types';

/** Points and membership, as every screen reads them before it offers a paid action. */
export interface CreditState {
  credit: number;
  /** The figures above and below have been read at least once. */
  creditLoaded: boolean;
  account: MemberAccount | null;
  memberType: MemberType;
  /** The last one, which may have ended. */
  wechatSubscription: WechatSubscription | null;
  quotaEnabled: boolean;
  quotaPoints: number;
  /** Below 0 when more was used than the quota holds. */
  remainingQuota: number;
  backgroundCheckQuota: BackgroundCheckQuota | null;
  notifyMessages: NotifyMessage[];
  /** Null until they have been read. */
  questionnaireRecords: unknown[] | null;
  /** False when the service did not delete it: the notice stays. */
  readNotifyMessage(id: number): Promise<boolean>;
  clearNotifyMessages(): void;
  /** These answer false when the service did not; what was known then stays. */
  refreshCredit(): Promise<boolean>;
  refreshNotifyMessages(): Promise<boolean>;
  refreshBackgroundCheckQuota(): Promise<boolean>;
}

const credit = defineAccountStore<CreditState>('a CreditProvider', 'useCreditContext', (auth) => {
  const loads = onFirstUse(async () => (await import('./loads')).createLoads(store, auth));
  const store: StoreApi<CreditState> = createStore((set) => ({
    credit: 0,
    creditLoaded: false,
    account: null,
    memberType: 'free',
    wechatSubscription: null,
    quotaEnabled: false,
    quotaPoints: 0,
    remainingQuota: 0,
    backgroundCheckQuota: null,
    notifyMessages: [],
    questionnaireRecords: null,
    readNotifyMessage: async (id) => (await loads()).readNotifyMessage(id),
    clearNotifyMessages: () => set({ notifyMessages: [] }),
    refreshCredit: async () => (await loads()).refreshCredit(),
    refreshNotifyMessages: async () => (await loads()).refreshNotifyMessages(),
    refreshBackgroundCheckQuota: async () => (await loads()).refreshBackgroundCheckQuota(),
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
      const readAgain = async () => {
        const done = await Promise.all([refreshCredit(), refreshBackgroundCheckQuota()]);
        // Whoever has paid and sees the old balance pays again: from here on it is tried until it works.
        if (!done.every(Boolean)) reload();
      };
      const stop = subscribeCrossPlatformEvents({
        credit_done: () => void readAgain(),
        [BACKGROUND_CHECK_QUOTA_REFRESH_EVENT]: () => void refreshBackgroundCheckQuota(),
      });
      // Points may have been spent or bought in another window or on the phone.
      const stopLooking = onReturn(() => {
        void readAgain();
        // The survey is answered in the browser.
        void refreshNotifyMessages();
      });
      return () => {
        stop();
        stopLooking();
      };
    },
  };
});
export const CreditProvider = credit.Provider;
export const useCreditContext = credit.useContext;
/** The store itself, for reading inside callbacks. */
export const useCreditStore = credit.useStoreApi;
/** The store itself, or nothing outside its provider. */
export const useOptionalCreditStore = credit.useOptionalStoreApi;
