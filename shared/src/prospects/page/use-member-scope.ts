import { useDeferredValue, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { sameId } from '@/core/ownership';
import { useNavigationContext } from '@/navigation/navigation-context';
import { filterCompaniesByUserId, isOrgAdminUser, withoutColleagues } from '../rules/scope';
import { useActiveCompanies } from '../store/use-company';

/** The owner of the visible prospects: the user, or the member that an administrator selected. */
export function useMemberScope() {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const isAdmin = useNavigationContext((state) => isOrgAdminUser(state.userInfo));
  const hasUserInfo = useNavigationContext((state) => state.userInfo !== null);
  const chosen = useNavigationContext((state) => state.selectedOrgMemberUserId);
  const member = isAdmin ? chosen : null;
  const active = useActiveCompanies();
  const deferred = useDeferredValue(active);
  // The first companies are not deferred: the list would appear empty until then.
  const all = deferred.length ? deferred : active;
  const owner = isAdmin ? (member ?? userId) : undefined;
  return {
    isAdmin,
    /** Null for the user's own prospects. */
    member,
    isOwn: member === null || sameId(member, userId),
    // Until the user record is loaded, an administrator would see the companies of all members.
    companies: useMemo(
      () => (hasUserInfo ? filterCompaniesByUserId(all, owner) : withoutColleagues(all, userId)),
      [all, hasUserInfo, owner, userId],
    ),
  };
}
