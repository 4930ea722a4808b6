import { createStore, type StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { latestRun } from '@/platform/latest-run';
import { deleteNotifyMessage, getBackgroundCheckQuota, getNotifyMessages, getPointsAccount } from './api';
import { normalizeQuota } from './background-check-quota';
import { resolveMemberType } from './member-type';
import type { BackgroundCheckQuota, CreditNotifyMessage, MemberType, PointsAccount } from './types';

/** Points and membership, as every screen reads them before it offers a paid action. */
export interface CreditState {
  credit: number;
  /** The figures above and below have been read at least once. */
  creditLoaded: boolean;
  account: PointsAccount | null;
  memberType: MemberType;
  quotaEnabled: boolean;
  quotaPoints: number;
  /** Below 0 when more was used than the quota holds. */
  remainingQuota: number;
  backgroundCheckQuota: BackgroundCheckQuota | null;
  notifyMessages: CreditNotifyMessage[];
  questionnaireRecords: unknown[];
  /** False when the service did not delete it: the notice stays. */
  readNotifyMessage(id: number): Promise<boolean>;
  clearNotifyMessages(): void;
  /** These answer false when the service did not; what was known then stays. */
  refreshCredit(): Promise<boolean>;
  refreshNotifyMessages(): Promise<boolean>;
  refreshBackgroundCheckQuota(): Promise<boolean>;
}

const numberOr0 = (value: unknown): number => Number(value ?? 0) || 0;

export function createCreditStore(auth: StoreApi<AuthContextValue>): StoreApi<CreditState> {
  const [nextCredit, nextNotices, nextQuota] = [latestRun(), latestRun(), latestRun()];
  const isSignedIn = () => auth.getState().isAuthenticated;

  return createStore<CreditState>((set) => ({
    credit: 0,
    creditLoaded: false,
    account: null,
    memberType: 'free',
    quotaEnabled: false,
    quotaPoints: 0,
    remainingQuota: 0,
    backgroundCheckQuota: null,
    notifyMessages: [],
    questionnaireRecords: [],

    async refreshCredit() {
      const userId = auth.getState().authData?.userId;
      if (!isSignedIn() || !userId) return false;
      const isCurrent = nextCredit();
      const { data: answer } = await getPointsAccount(userId);
      if (!isCurrent()) return true;
      const points = answer?.data;
      if (!points) return false;
      const account = points.account ?? null;
      const quotaPoints = numberOr0(points.quota?.quota_points);
      set({
        credit: numberOr0(points.available_points),
        creditLoaded: true,
        account,
        memberType: resolveMemberType(account),
        quotaEnabled: points.quota?.quota_enabled ?? false,
        quotaPoints,
        remainingQuota: quotaPoints - numberOr0(points.month_used_points),
      });
      return true;
    },

    async refreshNotifyMessages() {
      if (!isSignedIn()) return false;
      const isCurrent = nextNotices();
      const { data: answer, error } = await getNotifyMessages();
      if (!isCurrent()) return true;
      if (error || !answer?.data) return false;
      set({ notifyMessages: answer.data, questionnaireRecords: answer.questionnaire_records ?? [] });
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
    clearNotifyMessages: () => set({ notifyMessages: [] }),

    async refreshBackgroundCheckQuota() {
      if (!isSignedIn()) return false;
      const isCurrent = nextQuota();
      const { data: answer, error } = await getBackgroundCheckQuota();
      if (!isCurrent()) return true;
      if (error) return false;
      set({ backgroundCheckQuota: normalizeQuota(answer?.data) });
      return true;
    },
  }));
}
