import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { useCreditContext } from './store';

/** What paid actions are taken from: for a member of an organisation with quotas, what is left of his own. */
export function usePointsToSpend(): number {
  const isMember = useNavigationContext(
    ({ userInfo }) => isInActiveOrganization(userInfo) && userInfo?.org_role === 'member',
  );
  return useCreditContext(({ credit, quotaEnabled, remainingQuota }) =>
    isMember && quotaEnabled ? remainingQuota : credit,
  );
}
