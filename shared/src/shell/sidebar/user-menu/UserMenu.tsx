import {
  Building2,
  CircleHelp,
  Folder,
  GlobeLock,
  Link,
  LogOut,
  RefreshCw,
  Settings,
  UsersRound,
  type LucideIcon,
} from 'lucide-react';
import { useState } from 'react';
import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useProfileModal } from '@/navigation/profile-modal';
import { useSignOut } from '@/navigation/sign-out';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { UserAvatar } from '@/navigation/UserAvatar';
import { SharingModal } from '../../slots';
import { ActionMenu, type MenuAction } from '@/design/controls/menu';
import styles from './user-menu.module.css';

interface UserMenuProps {
  /** `failure` takes the place of the name if the user record could not be loaded. */
  user: { id?: string | undefined; nickname: string; email: string; failure: string };
  showLabel?: boolean;
  fillWidth?: boolean;
  showEnterpriseEntry?: boolean;
  /** If missing, the entry is hidden. */
  onEnterprisePress?: () => void;
  /** The tooltip of the avatar if the name is not shown. */
  avatarTooltipLabel?: string;
  showTeamEntry?: boolean;
}

const action = (label: string, Icon: LucideIcon, run: () => void): MenuAction => ({ label, Icon, run });

/** The user's avatar, which opens the account menu. */
export function UserMenu({
  user,
  showLabel = false,
  fillWidth = false,
  showEnterpriseEntry = false,
  onEnterprisePress,
  avatarTooltipLabel = '',
  showTeamEntry = false,
}: UserMenuProps) {
  const navigationStore = navigationContext.useStoreApi();
  const hasNewVersion = useNavigationContext((state) => state.hasNewVersion);
  const openProfile = useProfileModal((state) => state.openProfileModal);
  const openExternal = useOpenExternalUrl();
  const signOut = useSignOut();
  const [open, setOpen] = useState(false);
  const [showsLinks, setShowsLinks] = useState(false);

  const actions: MenuAction[] = [
    ...(user.failure
      ? [action('重试', RefreshCw, () => void navigationStore.getState().refreshUserInfo())]
      : []),
    {
      ...action('设置', Settings, () => {
        void navigationStore.getState().refreshUserInfo();
        openProfile();
      }),
      hasNews: hasNewVersion,
    },
    ...(showTeamEntry ? [action('团队管理', UsersRound, () => navigation.navigate(ROUTES.TEAM))] : []),
    ...(showEnterpriseEntry && onEnterprisePress ? [action('企业版', Building2, onEnterprisePress)] : []),
    action('我共享的链接', Link, () => setShowsLinks(true)),
    action('收藏夹', Folder, () => {
      const { isFavoriteMode, setIsFavoriteMode } = navigationStore.getState();
      setIsFavoriteMode(!isFavoriteMode);
    }),
    action('隐私政策', GlobeLock, () => openExternal(serviceWebAddress('/privacy'))),
    action('帮助与反馈', CircleHelp, () => {
      const form = getEnvVar('FEEDBACK_FORM_URL', '');
      if (form) openExternal(form);
    }),
    { ...action('登出', LogOut, () => void signOut()), isDanger: true },
  ];
  const { nickname, email } = user;
  const name = nickname || user.failure;
  return (
    <>
      <ActionMenu
        name="账号"
        actions={actions}
        open={open}
        onOpenChange={setOpen}
        placement="top-start"
        width={232}
        triggerStyle={fillWidth ? { flex: 1, minWidth: 0 } : { alignSelf: 'center' }}
        header={
          <div className={styles.person}>
            <UserAvatar className={styles.avatar} nickname={nickname} />
            <span>
              <b>{name}</b>
              {email}
            </span>
          </div>
        }
      >
        {(trigger) => (
          <Tooltip
            content={showLabel ? name : avatarTooltipLabel}
            placement={showLabel ? 'top' : 'right'}
            delay={300}
          >
            <GeneralPressable
              {...trigger}
              className={styles.trigger}
              focusRing="inset"
              accessibilityLabel={showLabel && name ? `${name}，账号菜单` : avatarTooltipLabel || '账号菜单'}
            >
              <UserAvatar className={styles.avatar} nickname={nickname} />
              {showLabel ? <span className={styles.nickname}>{name}</span> : null}
              {hasNewVersion ? <i className={styles.news} /> : null}
            </GeneralPressable>
          </Tooltip>
        )}
      </ActionMenu>
      {showsLinks ? <SharingModal isOpen onClose={() => setShowsLinks(false)} /> : null}
    </>
  );
}
