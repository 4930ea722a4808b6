import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization, isOrganizationAdmin } from '@/navigation/organization-role';
import { useSidebarStore } from '../sidebar-store';
import { UserMenu } from './UserMenu';

/** The account's menu with what this user may do: with their name where there is room for it. */
export function SidebarUserMenu({ showLabel = false }: { showLabel?: boolean }) {
  const store = useSidebarStore();
  const user = useNavigationContext((state) => state.userInfo);
  // No name for the moment until it is known.
  const isAwaited = useNavigationContext((state) => !state.userInfo && !state.userInfoFailed);
  return (
    <UserMenu
      user={{
        id: user?.user_id,
        nickname: user?.nickname || (isAwaited ? '' : '用户'),
        email: user?.email ?? '',
      }}
      showLabel={showLabel}
      fillWidth={showLabel}
      showEnterpriseEntry={!isInActiveOrganization(user)}
      onEnterprisePress={() => store.setState({ dialog: 'enterprise' })}
      showTeamEntry={isOrganizationAdmin(user)}
      {...(showLabel ? {} : { avatarTooltipLabel: '账号设置' })}
    />
  );
}
