import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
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
  /** The created function returns false without a session, and on failure. */
  function createRefresh<Data>(
    read: () => Promise<ApiResult<Data>>,
    apply: (data: Data) => void,
    noteFailure: (hasFailed: boolean) => void,
    outdatedByChangeOf?: () => unknown,
  ) {
    const reading = createStoreReading({
      read,
      outdatedByChangeOf,
      show: (_, answer) => answer && apply(answer.data),
    });
    return async () => {
      if (!auth.getState().isAuthenticated) return false;
      const { error } = await reading.restart();
      noteFailure(error !== undefined);
      return error === undefined;
    };
  }

  return {
    refreshCredit: createRefresh(
      () => getPointsAccount(auth.getState().authData?.userId ?? ''),
      (points) => {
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
      },
      (creditFailed) => set({ creditFailed }),
    ),
    refreshNotifyMessages: createRefresh(
      getNotifyMessages,
      ({ items, questionnaireRecords }) => set({ notifyMessages: items, questionnaireRecords }),
      // Without notices nothing is missing on the screen.
      () => undefined,
      // A notice that was read here during the request must not appear again.
      () => get().notifyMessages,
    ),
    refreshBackgroundCheckQuota: createRefresh(
      getBackgroundCheckQuota,
      ({ quota }) => set({ backgroundCheckQuota: normalizeQuota(quota) }),
      (backgroundCheckQuotaFailed) => set({ backgroundCheckQuotaFailed }),
    ),

    async readNotifyMessage(id) {
      if (!auth.getState().isAuthenticated) return false;
      const { error } = await deleteNotifyMessage(id);
      if (error) return false;
      set(({ notifyMessages }) => ({
        notifyMessages: notifyMessages.filter((message) => message.id !== id),
      }));
      return true;
    },
  };
}
