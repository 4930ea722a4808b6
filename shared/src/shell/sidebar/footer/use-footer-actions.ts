/*
 * Supplies the handlers and the state that both footers render. Dialogs are opened by writing
 * their name to the sidebar store; pages are opened by navigation.
 */
import { useAuthContext } from '@/core/auth';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { isPureWeb } from '@/platform/platform';
import { openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useSidebar, useSidebarStore } from '../sidebar-store';

function openDownload(): void {
  // Works on a copy of the current address and replaces only its hash, so the new tab keeps the
  // origin, path and query.
  const page = new URL(window.location.href);
  page.hash = `#${ROUTES.DOWNLOAD}`;
  window.open(page, '_blank', 'noopener,noreferrer');
}

/** The actions of the sidebar's footer, the same for the docked sidebar and the rail. */
export function useFooterActions() {
  const store = useSidebarStore();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const unread = useSidebar((state) => state.unreadMessages);
  const openMembership = useOpenMembershipCenter({
    onOpenOrgMemberCreditDetail: () => store.setState({ dialog: 'points' }),
  });
  // Wraps an action so that a guest's press opens the login gate and drops the action; it is not
  // resumed after sign-in.
  const requireSignIn = (run: () => void) => () => (isSignedIn ? run() : openLoginGate());
  return {
    isSignedIn,
    unread,
    openSupport: requireSignIn(() => store.setState({ dialog: 'feedback' })),
    openMessages: requireSignIn(() => navigation.navigate(ROUTES.INBOX)),
    /** Null in the desktop client. */
    openDownload: isPureWeb() ? openDownload : null,
    openMembership,
    signIn: () => openLoginGate(),
  };
}
