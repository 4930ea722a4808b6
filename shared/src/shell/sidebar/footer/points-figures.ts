import { getSidebarMemberTypeLabel, pointsToSpend, UNLIMITED_POINTS } from '@/credit/member-type';
import type { CreditState } from '@/credit/store';
import type { UserInfo } from '@/navigation/types';

export interface PointsFigures {
  /** Empty until the account is loaded. */
  tier: string;
  isUnlimited: boolean;
  /** "不限量", or the points that this user may spend. */
  points: string;
  /** Free background checks left; null if they are not limited or not loaded. */
  freeChecks: number | null;
  /** Shown instead of the free checks; a press reads them again. */
  failure: string | null;
}

type Account = Pick<
  CreditState,
  | 'creditLoaded'
  | 'creditFailed'
  | 'account'
  | 'credit'
  | 'quotaEnabled'
  | 'remainingQuota'
  | 'backgroundCheckQuota'
  | 'backgroundCheckQuotaFailed'
>;

export function pointsFigures(state: Account, user: UserInfo | null): PointsFigures {
  const { account, backgroundCheckQuota: quota } = state;
  if (!state.creditLoaded)
    return {
      tier: '',
      isUnlimited: false,
      points: '--',
      freeChecks: null,
      failure: state.creditFailed ? '积分未读到，重试' : null,
    };
  const hasLimit = quota && !quota.is_enterprise && Number.isFinite(quota.free_remaining);
  const points = pointsToSpend(state, user);
  return {
    tier: getSidebarMemberTypeLabel(account),
    isUnlimited: points === UNLIMITED_POINTS,
    points,
    freeChecks: hasLimit ? Math.max(0, Math.trunc(quota.free_remaining)) : null,
    failure: !quota && state.backgroundCheckQuotaFailed ? '免费背调未读到，重试' : null,
  };
}
