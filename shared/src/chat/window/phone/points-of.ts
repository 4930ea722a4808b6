import type { UserInfo } from '@/navigation/types';

/** Members of an organisation spend its quota, everybody else their own points. */
export function pointsOf(
  { credit, quotaEnabled, remainingQuota }: { credit: number; quotaEnabled: boolean; remainingQuota: number },
  user: UserInfo | null,
): number {
  const spendsQuota =
    quotaEnabled && Boolean(user?.org_id) && user?.org_role === 'member' && user.org_status === 'active';
  return spendsQuota ? remainingQuota : credit;
}
