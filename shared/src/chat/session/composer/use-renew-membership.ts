import { useCallback } from 'react';
import { useAuthStore } from '@/core/auth';
import { getEnvVar } from '@/core/settings';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { useScreenFlag } from '@/design/theme';
import { CREDIT_MODAL_EMBEDDED_PATH, ROUTES } from '@/design/values/routes';
import { isElectron } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { buildAuthenticatedWebUrl } from '@/shell/sign-in/web-handoff/authenticated-address';

/** Opens the page on which a membership is paid for: on the web site where the client has no shop of its own. */
export function useRenewMembership(isPhone: boolean): () => void {
  const auth = useAuthStore();
  const openUrl = useOpenExternalUrl();
  const isNarrowPage = useScreenFlag((screen) => screen.isMobileWeb);
  const openShop = useNavigationUIContext((state) => state.setCreditModalOpen);
  return useCallback(() => {
    const session = auth.getState().authData;
    if (isNarrowPage) navigation.navigate(ROUTES.CREDIT_MODAL);
    else if (!isElectron() && !isPhone) openShop(true);
    else if (session)
      openUrl(buildAuthenticatedWebUrl(session, CREDIT_MODAL_EMBEDDED_PATH, getEnvVar('DOMAIN', '')));
  }, [auth, openUrl, openShop, isNarrowPage, isPhone]);
}
