import { useDeferredValue, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { sameId } from '@/core/ownership';
import { useNavigationContext } from '@/navigation/navigation-context';
import { filterCompaniesByUserId, isOrgAdminUser, withoutColleagues } from '../rules/scope';
import { useActiveCompanies } from '../store/use-company';

/** Whose prospects the page is about: the user's own, or those of the member that an administrator has chosen. */
export function useMemberScope() {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const isAdmin = useNavigationContext((state) => isOrgAdminUser(state.userInfo));
  const isKnown = useNavigationContext((state) => state.userInfo !== null);
  const chosen = useNavigationContext((state) => state.selectedOrgMemberUserId);
  const member = isAdmin ? chosen : null;
  const active = useActiveCompanies();
  const drawn = useDeferredValue(active);
  // The first ones come at once: an empty list would say meanwhile that there is nobody.
  const all = drawn.length ? drawn : active;
  const owner = isAdmin ? (member ?? userId) : undefined;
  return {
    isAdmin,
    /** Nobody while the page is about the user. */
    member,
    isOwn: member === null || sameId(member, userId),
    // Until the user's record has come, an administrator would find the companies of all members among their own.
    companies: useMemo(
      () => (isKnown ? filterCompaniesByUserId(all, owner) : withoutColleagues(all, userId)),
      [all, isKnown, owner, userId],
    ),
  };
}
