import { useEffect, useState } from 'react';
import { ContentErrorBoundary, LoadingComponent } from '@/design/controls/loading';
import { useAutoPopupSlot, useNavigationUIContext } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { UnifiedSidebar } from '../sidebar/UnifiedSidebar';
import { mustBindPhone } from '../sign-in/must-bind-phone';
import { PhoneBindUpgradeModal } from '../sign-in/PhoneBindUpgradeModal';
import { OrganizationInvitation } from './OrganizationInvitation';
import { useSignOut } from '@/navigation/sign-out';
import styles from './frame.module.css';

interface SidebarFrameProps {
  onNewChat?: () => void;
  onNewReport?: () => void;
  showSecondaryNav: boolean;
}

/** The sidebar of a wide window, and the questions about the user's phone number and organisation. */
export function SidebarFrame(props: SidebarFrameProps) {
  const globalLoading = useNavigationUIContext((state) => state.globalLoading);
  return (
    <>
      <LoadingComponent visible={globalLoading} displayText="加载中..." />
      <ContentErrorBoundary fills text="侧栏无法显示" className={styles.brokenSidebar}>
        <UnifiedSidebar {...props} />
      </ContentErrorBoundary>
      <PhoneBinding />
      <OrganizationInvitation />
    </>
  );
}

/** Asks the user to bind a phone number: centred on wide pages, as a bottom sheet on phones. */
export function PhoneBinding({ isSheet = false }: { isSheet?: boolean }) {
  const isDue = useNavigationContext((state) => mustBindPhone(state.userInfo));
  const [dismissed, setDismissed] = useState(false);
  const signOut = useSignOut();
  useEffect(() => {
    if (!isDue) setDismissed(false);
  }, [isDue]);
  const visible = useAutoPopupSlot('phone_bind', isDue && !dismissed);
  return (
    <PhoneBindUpgradeModal
      visible={visible}
      onClose={() => setDismissed(true)}
      onExit={() => void signOut()}
      animationType={isSheet ? 'slide' : 'fade'}
      variant={isSheet ? 'bottomSheet' : 'center'}
    />
  );
}
