import { ACCOUNTS } from '../account/seed';
import { part, type World } from '../core/world';

export interface MemberQuota {
  quota_enabled: boolean;
  quota_points: number | null;
  month_used_points: number;
}

/** Monthly quotas of organisation members by user. */
export const quotas = part('member-quotas', (): Record<string, MemberQuota> => ({
  [ACCOUNTS.quota.user_id]: { quota_enabled: true, quota_points: 800, month_used_points: 260 },
}));

export const quotaOf = (world: World, user_id: string): MemberQuota =>
  world.get(quotas)[user_id] ?? { quota_enabled: false, quota_points: null, month_used_points: 0 };
