import { useAuthContext } from '@/core/auth';
import { useNavigationContext } from './navigation-context';
import { isOrganizationAdmin } from './organization-role';

/**
 * Returns the member whose data an administrator is viewing, initially the administrator. Returns null for
 * other users. Until the user record is loaded, everyone is treated as an administrator.
 */
export function useSelectedMember(): string | null {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useNavigationContext(({ userInfo, selectedOrgMemberUserId: member }) =>
    userInfo && !isOrganizationAdmin(userInfo) ? null : (member ?? userId ?? null),
  );
}
