import { useCallback } from 'react';
import { useAuthStore } from '@/core/auth';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import { ROUTES } from '@/design/values/routes';
import { nativeServices } from '@/platform/native-services';
import { isIOS, isNativeMobile, isPureWeb } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { navigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { useCreditStore } from './store';

interface Options {
  /** Shows members of an organisation their points on the current page. */
  onOpenOrgMemberCreditDetail?: () => void;
  /** Opens the shop for members of an organisation as well: their own membership has expired. */
  isRenewal?: boolean;
}

/** Opens the place where this user sees or buys points. */
export function useOpenMembershipCenter({
  onOpenOrgMemberCreditDetail,
  isRenewal = false,
}: Options = {}): () => void {
  const auth = useAuthStore();
  const navigationStore = navigationContext.useStoreApi();
  const credit = useCreditStore();
  const isNarrowPage = useScreenFlag((screen) => screen.isMobileWeb);
  const openShop = useNavigationUIContext((state) => state.setCreditModalOpen);
  const preview = useNavigationUIContext((state) => state.setMembershipWebPreviewUrl);

  return useCallback(() => {
    const { userInfo } = navigationStore.getState();
    const isActiveMember = !isRenewal && isInActiveOrganization(userInfo);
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
    const { openMobileCreditModal, openAddress } = nativeServices();
    if (isIOS())
      return openMobileCreditModal
        ? openMobileCreditModal()
        : showGlobalToast('无法打开会员中心，请稍后重试', 'warning');
    const show = isNativeMobile() ? (address: string) => void openAddress?.(address) : preview;
    void import('./membership-page').then((page) => page.showMembershipPage(auth, credit, show));
  }, [
    auth,
    navigationStore,
    credit,
    isNarrowPage,
    openShop,
    preview,
    onOpenOrgMemberCreditDetail,
    isRenewal,
  ]);
}
