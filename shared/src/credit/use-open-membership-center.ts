import { useCallback } from 'react';
import { refreshAuthDataIfExpiring, useAuthStore, type AuthContextValue, type AuthData } from '@/core/auth';
import { getEnvVar } from '@/core/settings';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import { CREDIT_MODAL_EMBEDDED_PATH, ROUTES } from '@/design/values/routes';
import { nativeServices } from '@/platform/native-services';
import { isIOS, isNativeMobile, isPureWeb } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { navigationContext } from '@/navigation/navigation-context';
import { buildAuthenticatedWebUrl } from '@/navigation/authenticated-address';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { useCreditStore } from './store';

interface Options {
  /** Shows an organisation's member their points where they are. */
  onOpenOrgMemberCreditDetail?: () => void;
}

/** The session in a state that lasts for the page it is handed to; nothing when there is none any more. */
async function lastingSession(auth: AuthContextValue, now: () => AuthContextValue): Promise<AuthData | null> {
  if (!auth.isAuthenticated) return null;
  const session = await refreshAuthDataIfExpiring(auth.authData);
  // Whoever signed out meanwhile stays signed out.
  if (now().authData?.userId !== auth.authData?.userId || !now().isAuthenticated) return null;
  if (session && session !== auth.authData) await auth.setAuthData(session).catch(() => undefined);
  return session;
}

/** Leads to the place where this user sees or buys points. */
export function useOpenMembershipCenter({ onOpenOrgMemberCreditDetail }: Options = {}): () => void {
  const auth = useAuthStore();
  const shell = navigationContext.useStoreApi();
  const credit = useCreditStore();
  const isNarrowPage = useScreenFlag((screen) => screen.isMobileWeb);
  const openShop = useNavigationUIContext((state) => state.setCreditModalOpen);
  const preview = useNavigationUIContext((state) => state.setMembershipWebPreviewUrl);

  return useCallback(() => {
    const { userInfo } = shell.getState();
    const isActiveMember = isInActiveOrganization(userInfo);
    const org_role = userInfo?.org_role;
    if (isActiveMember && org_role?.includes('admin')) return navigation.navigate(ROUTES.TEAM_POINTS);
    if (isActiveMember && org_role === 'member')
      return onOpenOrgMemberCreditDetail
        ? onOpenOrgMemberCreditDetail()
        : navigation.navigate(ROUTES.CREDIT_DETAIL);
    if (isPureWeb()) {
      if (isNarrowPage) return navigation.navigate(ROUTES.CREDIT_MODAL);
      openShop(true);
      return void credit.getState().refreshCredit();
    }
    const { openMembershipSheet, openAddress } = nativeServices();
    if (isIOS())
      return openMembershipSheet
        ? openMembershipSheet()
        : showGlobalToast('无法打开会员中心，请稍后重试', 'warning');
    const show = isNativeMobile() ? (address: string) => void openAddress?.(address) : preview;
    void lastingSession(auth.getState(), auth.getState).then((session) => {
      if (!session) return showGlobalToast('登录态已失效，请重新登录', 'warning');
      show(buildAuthenticatedWebUrl(session, CREDIT_MODAL_EMBEDDED_PATH, getEnvVar('DOMAIN', '')));
      // That page reads the balance for itself; ours stands beside it.
      void credit.getState().refreshCredit();
    });
  }, [auth, shell, credit, isNarrowPage, openShop, preview, onOpenOrgMemberCreditDetail]);
}
