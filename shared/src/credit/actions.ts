import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { latestRun } from '@/platform/latest-run';
import { deleteNotifyMessage, getBackgroundCheckQuota, getNotifyMessages, getPointsAccount } from './api';
import { normalizeQuota } from './background-check-quota';
import { resolveMemberType } from './member-type';
import type { CreditState } from './store';

const numberOr0 = (value: unknown): number => Number(value ?? 0) || 0;

type Actions = Pick<
  CreditState,
  'refreshCredit' | 'refreshNotifyMessages' | 'refreshBackgroundCheckQuota' | 'readNotifyMessage'
>;

export function createActions(
  { getState: get, setState: set }: StoreApi<CreditState>,
  auth: StoreApi<AuthContextValue>,
): Actions {
  const [nextCredit, nextNotices, nextQuota] = [latestRun(), latestRun(), latestRun()];
  const isSignedIn = () => auth.getState().isAuthenticated;
  let newestQuota: Promise<boolean>;
  async function readQuota(): Promise<boolean> {
    if (!isSignedIn()) return false;
    const isCurrent = nextQuota();
    const { data, error } = await getBackgroundCheckQuota();
    // Who waits for the quota must not go on with the old one.
    if (!isCurrent()) return newestQuota;
    if (error !== undefined) return false;
    set({ backgroundCheckQuota: normalizeQuota(data.quota) });
    return true;
  }

  return {
    async refreshCredit() {
      const userId = auth.getState().authData?.userId;
      if (!isSignedIn() || !userId) return false;
      const isCurrent = nextCredit();
      const { data: points, error } = await getPointsAccount(userId);
      if (!isCurrent()) return true;
      if (error !== undefined) return false;
      const account = points.account ?? null;
      const quotaPoints = numberOr0(points.quota?.quota_points);
      const memberType = resolveMemberType(account);
      const isOtherMembership = get().creditLoaded && get().memberType !== memberType;
      set({
        credit: numberOr0(points.available_points),
        creditLoaded: true,
        account,
        memberType,
        wechatSubscription: points.wechat_subscription ?? null,
        quotaEnabled: points.quota?.quota_enabled ?? false,
        quotaPoints,
        remainingQuota: quotaPoints - numberOr0(points.month_used_points),
      });
      // Each membership has its own number of free checks.
      if (isOtherMembership) void get().refreshBackgroundCheckQuota();
      return true;
    },

    async refreshNotifyMessages() {
      if (!isSignedIn()) return false;
      const isCurrent = nextNotices();
      const { data, error } = await getNotifyMessages();
      if (!isCurrent()) return true;
      if (error !== undefined) return false;
      set({ notifyMessages: data.items, questionnaireRecords: data.questionnaireRecords });
      return true;
    },
    async readNotifyMessage(id) {
      if (!isSignedIn()) return false;
      const { error } = await deleteNotifyMessage(id);
      if (error) return false;
      set(({ notifyMessages }) => ({
        notifyMessages: notifyMessages.filter((message) => message.id !== id),
      }));
      return true;
    },

    refreshBackgroundCheckQuota: () => (newestQuota = readQuota()),
  };
}
