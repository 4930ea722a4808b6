import { Suspense, useState, type ReactNode } from 'react';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { navigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

const CreditDetailModal = lazyPart(
  async () => (await import('../ledger/CreditDetailModal')).CreditDetailModal,
);

/** The points button of the chats on a phone-wide page, and the dialog that its owner draws beside it. */
export function useMobileChatCreditPress(): { handleCreditPress: () => void; creditModals: ReactNode } {
  const shell = navigationContext.useStoreApi();
  const [showsDetail, setShowsDetail] = useState(false);
  return {
    handleCreditPress() {
      // An organisation buys for its members: they see what they have.
      if (isInActiveOrganization(shell.getState().userInfo)) setShowsDetail(true);
      else navigation.navigate(NAVIGATION_ROUTES.CREDIT_MODAL);
    },
    creditModals: showsDetail ? (
      <Suspense>
        <CreditDetailModal isOpen onClose={() => setShowsDetail(false)} />
      </Suspense>
    ) : null,
  };
}
