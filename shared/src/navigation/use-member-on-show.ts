import { useAuthContext } from '@/core/auth';
import { useNavigationContext } from './navigation-context';
import { isOrganizationAdmin } from './organization-role';

/**
 * Administrators have the chats of all members, and look at one member's at a time: at first their own. Until the user's
 * record has come, anybody may be one. Nobody for whoever has only their own.
 */
export function useMemberOnShow(): string | null {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useNavigationContext(({ userInfo, selectedOrgMemberUserId: member }) =>
    userInfo && !isOrganizationAdmin(userInfo) ? null : (member ?? userId ?? null),
  );
}
