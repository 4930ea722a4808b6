import { ACCOUNTS } from '../account/seed';
import { defineData } from '../core';
import { COLLEAGUES } from './colleagues';

export interface MemberQuota {
  quota_enabled: boolean;
  quota_points: number | null;
}

/** Monthly quotas of organisation members by user; the used part is computed from the points ledger. */
export const quotas = defineData('member-quotas', (): Record<string, MemberQuota> => ({
  [ACCOUNTS.quota.user_id]: { quota_enabled: true, quota_points: 800 },
  ...Object.fromEntries(
    COLLEAGUES.filter(({ quota }) => quota).map(({ user_id, quota = null }) => [
      user_id,
      { quota_enabled: true, quota_points: quota },
    ]),
  ),
}));
