import { BriefcaseBusiness, IdCard } from 'lucide-react';
import type { ReactNode } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { useScreenFlag } from '@/design/theme';
import { useCurrentRoutePath } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { PhoneTab } from '@/routing/router';
import { navigationContext } from '@/navigation/navigation-context';
import { useNavigationContext } from '@/navigation/navigation-context';
import { MobileChatSessionHeaderActions } from '../slots';
import { isMobileDetailRoute, phoneTabOfRoute } from './frame-of-route';
import { LeftNavigation } from './LeftNavigation';
import { phoneDetailTitle, phoneStateBehind } from './phone-detail';
import styles from './phone-frame.module.css';

interface PhoneFrameProps {
  onNewChat?: () => void;
  onNewReport?: () => void;
  children?: ReactNode;
}

/** A phone-wide page: a list with the tab bar under it, or one detail under its own header. */
export function PhoneFrame({ children, ...actions }: PhoneFrameProps) {
  const path = useCurrentRoutePath();
  const pressTab = useNavigationContext((state) => state.handleMobileTabPress);
  const isPhone = useScreenFlag((screen) => screen.isMobile);
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const showBottomNav = useNavigationContext((state) => state.mobileNavState.showBottomNav);
  const creditModalOpen = useNavigationUIContext((state) => state.creditModalOpen);

  const showsDetail = view !== 'list' && (isPhone || isMobileDetailRoute(path, ROUTES.CHAT, ROUTES.FILE));
  const mayShowBar = !showsDetail && !creditModalOpen && !path.startsWith(ROUTES.CREDIT_MODAL);
  return (
    <div className={styles.frame}>
      {showsDetail ? <DetailHeader tab={phoneTabOfRoute(path)} /> : null}
      <main className={styles.page}>{children}</main>
      {mayShowBar && (!isPhone || showBottomNav) ? (
        <LeftNavigation currentRoute={path} onTabPress={pressTab} {...actions} />
      ) : null}
    </div>
  );
}

function DetailHeader({ tab }: { tab: PhoneTab | null }) {
  const shell = navigationContext.useStoreApi();
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const chat = useNavigationContext((state) => state.selectedConversation);
  const file = useNavigationContext((state) => state.selectedFile);
  const isOpenChat = tab === 'chat' && view === 'detail';

  const goBack = () => {
    const { refreshConversations, refreshFiles, setMobileNavState } = shell.getState();
    if (isOpenChat) void refreshConversations(false);
    if (tab === 'file' && view === 'detail') void refreshFiles();
    setMobileNavState(phoneStateBehind(view));
  };
  return (
    <GeneralMobileHeader
      title={phoneDetailTitle({ tab, view, chat, file })}
      onBackPress={goBack}
      minHeight={56}
      rightActions={isOpenChat ? <MobileChatSessionHeaderActions variant="inline" /> : null}
      subtitle={
        isOpenChat && (chat?.company_name || chat?.inquirer_position) ? (
          <div className={styles.labels}>
            {chat.company_name ? (
              <span>
                <BriefcaseBusiness size={12} aria-hidden /> {chat.company_name}
              </span>
            ) : null}
            {chat.inquirer_position ? (
              <span>
                <IdCard size={12} aria-hidden /> {chat.inquirer_position}
              </span>
            ) : null}
          </div>
        ) : null
      }
    />
  );
}
