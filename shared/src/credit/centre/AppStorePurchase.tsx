import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { PointsPackage } from '../payment/api';
import type { IosIapService } from '@/platform/phone-services';
import type { MemberPackage } from '../plans/api';

const IosMemberPurchaseModal = lazyPart(
  async () => (await import('../phone/IosMemberPurchaseModal')).IosMemberPurchaseModal,
);
const IosPointsPurchaseModal = lazyPart(
  async () => (await import('../phone/IosPointsPurchaseModal')).IosPointsPurchaseModal,
);

/** The product to be bought. */
export type AppStoreChoice = { member: MemberPackage } | { points: PointsPackage; count: number };

interface Props {
  appStore: IosIapService;
  choice: AppStoreChoice | null;
  onClose: () => void;
  onSuccess: () => void;
}

/** Buys the chosen product in the App Store. */
export const AppStorePurchase = ({ choice, ...dialog }: Props) => {
  if (!choice) return null;
  return (
    <Suspense>
      {'member' in choice ? (
        <IosMemberPurchaseModal {...dialog} packageInfo={choice.member} />
      ) : (
        <IosPointsPurchaseModal {...dialog} packageInfo={choice.points} count={choice.count} />
      )}
    </Suspense>
  );
};
