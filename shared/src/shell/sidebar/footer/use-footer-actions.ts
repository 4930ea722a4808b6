import { useAuthContext } from '@/core/auth';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { isPureWeb } from '@/platform/platform';
import { openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useSidebar, useSidebarStore } from '../sidebar-store';

function openDownload(): void {
  const page = new URL(window.location.href);
  page.hash = `#${ROUTES.DOWNLOAD}`;
  window.open(page, '_blank', 'noopener,noreferrer');
}

/** What the buttons at the sidebar's lower end do; docked and as a rail they are the same. */
export function useFooterActions() {
  const store = useSidebarStore();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const unread = useSidebar((state) => state.unreadMessages);
  const openMembership = useOpenMembershipCenter({
    onOpenOrgMemberCreditDetail: () => store.setState({ dialog: 'points' }),
  });
  const signedIn = (run: () => void) => () => (isSignedIn ? run() : openLoginGate());
  return {
    isSignedIn,
    unread,
    openSupport: signedIn(() => store.setState({ dialog: 'feedback' })),
    openMessages: signedIn(() => navigation.navigate(ROUTES.INBOX)),
    /** Only a browser page leads to the desktop client. */
    openDownload: isPureWeb() ? openDownload : null,
    openMembership,
    signIn: () => openLoginGate(),
  };
}
