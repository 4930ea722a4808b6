import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization, isOrganizationAdmin } from '@/navigation/organization-role';
import { useUserReading } from '@/navigation/use-user-reading';
import { useSidebarStore } from '../sidebar-store';
import { UserMenu } from './UserMenu';

/** The account menu with the entries available to this user, and their name if there is room. */
export function SidebarUserMenu({ showLabel = false }: { showLabel?: boolean }) {
  const store = useSidebarStore();
  const user = useNavigationContext((state) => state.userInfo);
  const reading = useUserReading();
  return (
    <UserMenu
      user={{
        id: user?.user_id,
        // Shows no name until the user record is loaded.
        nickname: user ? user.nickname || '用户' : '',
        failure: reading.state === 'failed' ? '姓名加载失败' : '',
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
