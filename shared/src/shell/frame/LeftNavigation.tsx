import { EntryIcon, type EntryName } from '@/design/icons-product';
import { useIsPhone } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { firstPathSegment } from '@/routing/web-path';
import { useUserPicture } from '@/navigation/use-user-picture';
import { phoneTabOfRoute } from './phone-route';
import styles from './phone-frame.module.css';

interface Tab {
  id: 'chat' | 'file' | 'customer' | 'agent' | 'profile';
  route: string;
  label: string;
  icon: EntryName;
}
/** The tabs, the same for every user. */
const mainNavItems: readonly Tab[] = [
  { id: 'chat', route: ROUTES.CHAT, label: '聊天', icon: 'chat' },
  { id: 'customer', route: ROUTES.CUSTOMER, label: '客户', icon: 'customer' },
  { id: 'agent', route: ROUTES.AGENT, label: '智能体', icon: 'agent' },
  { id: 'file', route: ROUTES.FILE, label: '文件', icon: 'file' },
  { id: 'profile', route: ROUTES.MOBILE_USER_MENU, label: '我的', icon: 'profile' },
];

interface LeftNavigationProps {
  currentRoute?: string;
  onTabPress?: (tab: string) => void;
  /** Not used: callers pass on all their actions. */
  onNewChat?: () => void;
  onNewReport?: () => void;
}

/** The tab bar at the bottom of phone-wide pages. */
export function LeftNavigation({ currentRoute = ROUTES.CHAT, onTabPress }: LeftNavigationProps) {
  const isPhone = useIsPhone();
  if (!isPhone) return null;
  const isActive = ({ id, route }: Tab) =>
    firstPathSegment(route) === firstPathSegment(currentRoute) || phoneTabOfRoute(currentRoute) === id;
  return (
    <nav className={styles.tabs} aria-label="主导航">
      {mainNavItems.map((tab) => (
        <button
          key={tab.id}
          type="button"
          aria-current={isActive(tab) ? 'page' : undefined}
          onClick={() => (tab.id === 'profile' ? navigation.navigate(tab.route) : onTabPress?.(tab.id))}
        >
          {tab.id === 'profile' ? (
            <ProfileIcon />
          ) : (
            <EntryIcon name={tab.icon} selected={isActive(tab)} size={28} />
          )}
          {tab.label}
        </button>
      ))}
    </nav>
  );
}

function ProfileIcon() {
  const picture = useUserPicture();
  return picture ? <img {...picture} alt="用户头像" /> : <EntryIcon name="profile" size={28} />;
}
