import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';

/**
 * The membership that limits automatic runs and the number of companies per run. While it is unknown, it limits nothing here and
 * must not be treated as a free one. The service checks automatic runs too.
 */
export function useMemberLimits() {
  const tier = useCreditContext((state) => state.memberType);
  const isTierKnown = useCreditContext((state) => state.creditLoaded);
  const isUserKnown = useNavigationContext((state) => state.userInfo !== null);
  const isInOrganization = useNavigationContext((state) => isInActiveOrganization(state.userInfo));
  return {
    tier,
    isTierKnown,
    isInOrganization,
    allowsAnyLeadCount: isInOrganization || !isTierKnown || !isUserKnown,
  };
}
