import { showGlobalToast } from '@/design/theme';
import type { IosIapService } from '@/platform/phone-services';
import type { PointsPackage } from '../payment/api';
import { useAppStorePrice } from './app-store';
import { resolvePointsIosProductId } from './products';
import { PurchaseOffer, AppStoreDialog } from './PurchaseDialog';
import { usePurchase } from './use-purchase';

export interface AppStorePurchaseProps<Package> {
  appStore: IosIapService;
  packageInfo: Package;
  onClose: () => void;
  onSuccess: () => void;
}

/** Sells points through the App Store. */
export function IosPointsPurchaseModal({
  appStore,
  packageInfo,
  count,
  onClose,
  onSuccess,
}: AppStorePurchaseProps<PointsPackage> & { count: number }) {
  const { package_code: packageCode, package_name, ios_product_id } = packageInfo;
  const quantity = Math.max(1, count);
  const productId = resolvePointsIosProductId(packageCode, ios_product_id);
  const price = useAppStorePrice(appStore, productId, quantity);
  const { isSettling, mayClose, buy } = usePurchase(appStore, onSuccess);
  const confirm = async () => {
    if (!productId) return showGlobalToast('商品信息缺失，请刷新后重试', 'error');
    const failure = await buy(() =>
      appStore.purchasePoints({
        bizOrderNo: '',
        productId,
        purchaseMode: 'in-app',
        purchaseType: 'points',
        packageCode,
        count: quantity,
      }),
    );
    if (failure) console.error('[IosPointsPurchaseModal] purchase failed', failure);
  };
  return (
    <AppStoreDialog title="App Store 购买加量包" mayClose={mayClose} onClose={onClose}>
      <PurchaseOffer
        name={`${package_name || '加量包'} x ${quantity}`}
        price={price}
        note="加量包为消耗型商品，购买后将通过 Apple ID 扣款。"
        isSettling={isSettling}
        canBuy={productId !== undefined}
        onBuy={() => void confirm()}
      />
    </AppStoreDialog>
  );
}
