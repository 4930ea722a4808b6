import { Suspense, useState, type ReactNode } from 'react';
import { useAuthStore } from '@/core/auth';
import { getEnvVar } from '@/core/settings';
import { CREDIT_MODAL_EMBEDDED_PATH } from '@/design/values/routes';
import { buildAuthenticatedWebUrl } from '@/navigation/authenticated-address';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { navigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { nativeServices } from '@/platform/native-services';
import { isIOS, isNativeMobile } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { MOBILE_ROUTES } from '@/routing/phone-screens';

const CreditDetailModal = lazyPart(
  async () => (await import('../ledger/CreditDetailModal')).CreditDetailModal,
);
const MobileCreditModalSheet = lazyPart(
  async () => (await import('./MobileCreditModalSheet')).MobileCreditModalSheet,
);

/** Handles the points button of phone chats. The caller renders the returned dialog. */
export function useMobileChatCreditPress({
  navigation: phoneNavigator,
}: { navigation?: PhoneNavigator } = {}): {
  handleCreditPress: () => void;
  creditModals: ReactNode;
} {
  const auth = useAuthStore();
  const navigationStore = navigationContext.useStoreApi();
  const [shown, setShown] = useState<'detail' | 'centre' | null>(null);
  const close = () => setShown(null);

  /** Phones open the membership centre as a native sheet or on the web site with the session. */
  const openOnPhone = () => {
    const { authData, isAuthenticated } = auth.getState();
    const { openMobileCreditModal, openAddress } = nativeServices();
    if (!authData || !isAuthenticated) return phoneNavigator?.navigate(MOBILE_ROUTES.LOGIN);
    if (isIOS()) return openMobileCreditModal ? openMobileCreditModal() : setShown('centre');
    const address = buildAuthenticatedWebUrl(authData, CREDIT_MODAL_EMBEDDED_PATH, getEnvVar('DOMAIN', ''));
    // Does not log the error, which would contain the address with the session.
    openAddress?.(address).catch(() =>
      console.error('[useMobileChatCreditPress] Failed to open credit page'),
    );
  };
  return {
    handleCreditPress() {
      // Members of an organisation only see their points, and cannot buy any.
      if (isInActiveOrganization(navigationStore.getState().userInfo)) setShown('detail');
      else if (isNativeMobile()) openOnPhone();
      else navigation.navigate(NAVIGATION_ROUTES.CREDIT_MODAL);
    },
    creditModals: shown ? (
      <Suspense>
        {shown === 'detail' ? (
          <CreditDetailModal isOpen onClose={close} />
        ) : (
          <MobileCreditModalSheet onClose={close} />
        )}
      </Suspense>
    ) : null,
  };
}
