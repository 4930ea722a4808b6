import { useEffect, useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { loadedData, useReading } from '@/core/reading';
import { getEnvVar } from '@/core/settings';
import { SUPPORT_WECHAT_QR_URI } from '@/core/web-address';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { buildAuthenticatedWebUrl } from '@/navigation/authenticated-address';
import { useCrossPlatformEvent } from '@/platform/events';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { APPLE_SUBSCRIPTION_BOUND_EVENT, WECHAT_BLOCKS_IOS_PURCHASE_EVENT } from '../events';
import type { MemberPackage } from '../plans/api';
import { getSignedWechatSubscription } from '../wechat-subscription';
import { manageSubscriptions } from './manage-subscriptions';
import { useAppStorePrice } from './app-store';
import type { AppStorePurchaseProps } from './IosPointsPurchaseModal';
import { resolveMemberIosProductId, resolveMemberPurchaseMode } from './products';
import { PurchaseOffer, AppStoreDialog } from './PurchaseDialog';
import styles from './purchase.module.css';
import { usePurchase } from './use-purchase';

const IOS_PURCHASE_BLOCKED_TITLE = '暂不可购买';
const IOS_PURCHASE_BLOCKED_SIGNED_DESC =
  '你已在网页端开通微信自动续费订阅。为避免重复扣费，请先到网页端「会员中心 - 订阅管理」取消后再购买。';
const IOS_PURCHASE_BLOCKED_UNKNOWN_DESC =
  '暂时无法确认你在其他端的订阅状态。为避免重复扣费，请稍后重试，或到网页端管理订阅。';
const IOS_PURCHASE_APPLE_BOUND_DESC =
  '该 Apple ID 的订阅已在其他账号生效，会员暂未开通。若本次扣款成功但未开通会员，请联系客服处理。';
const IOS_PURCHASE_BLOCKED_MANAGE_CTA = '去网页端管理订阅';
const IOS_PURCHASE_BLOCKED_RETRY_CTA = '重新检测';
const IOS_PURCHASE_CHECKING_TEXT = '正在确认其他端的订阅状态…';
const IOS_PURCHASE_APPLE_BOUND_CTA = '需要帮助？';
const IOS_PURCHASE_APPLE_BOUND_CLOSE_CTA = '关闭';

/** Sells a membership through the App Store, unless the user already pays for one with WeChat. */
export function IosMemberPurchaseModal({
  appStore,
  packageInfo,
  onClose,
  onSuccess,
}: AppStorePurchaseProps<MemberPackage>) {
  const { member_key: memberKey, title, ios_product_id } = packageInfo;
  const productId = resolveMemberIosProductId(memberKey, ios_product_id);
  const price = useAppStorePrice(appStore, productId);
  const { isSettling, mayClose, buy } = usePurchase(appStore, onSuccess);
  /** The service rejected the purchase because of a subscription with WeChat. */
  const [isBlockedByWechat, setBlockedByWechat] = useState(false);
  /** The subscription of this Apple ID belongs to another account. */
  const [isBoundElsewhere, setBoundElsewhere] = useState(false);
  const [asksForHelp, setAsksForHelp] = useState(false);
  const contract = useReading(['credit', 'wechat-contract'], getSignedWechatSubscription);
  useCrossPlatformEvent(WECHAT_BLOCKS_IOS_PURCHASE_EVENT, () => setBlockedByWechat(true));
  useCrossPlatformEvent(APPLE_SUBSCRIPTION_BOUND_EVENT, () => setBoundElsewhere(true));
  useEffect(() => {
    if (productId) appStore.prefetchProducts([productId]);
  }, [appStore, productId]);

  const paysWithWechat = isBlockedByWechat || loadedData(contract)?.hasSignedSubscription === true;
  const isUnknown = loadedData(contract) === undefined || contract.failure !== null;
  const help = () => setAsksForHelp(true);

  const confirm = async () => {
    if (!productId) return showGlobalToast('商品信息缺失，请刷新后重试', 'error');
    const failure = await buy(() =>
      appStore.purchaseMember({
        bizOrderNo: '',
        productId,
        purchaseMode: resolveMemberPurchaseMode(memberKey),
        purchaseType: 'member',
        memberKey,
      }),
    );
    if (!failure) return;
    console.error('[IosMemberPurchaseModal] purchase failed', failure);
    const { message = '' } = failure as Partial<Error>;
    if (message.includes('StoreKit')) showGlobalToast(message, 'error');
  };

  return (
    <>
      {isBoundElsewhere ? (
        <AppStoreDialog title={IOS_PURCHASE_BLOCKED_TITLE} onClose={onClose}>
          <p>{IOS_PURCHASE_APPLE_BOUND_DESC}</p>
          <Button tone="primary" onClick={help}>
            {IOS_PURCHASE_APPLE_BOUND_CTA}
          </Button>
          <Button onClick={onClose}>{IOS_PURCHASE_APPLE_BOUND_CLOSE_CTA}</Button>
        </AppStoreDialog>
      ) : paysWithWechat || isUnknown ? (
        <AppStoreDialog title={IOS_PURCHASE_BLOCKED_TITLE} mayClose={mayClose} onClose={onClose}>
          <Blocked
            text={paysWithWechat ? IOS_PURCHASE_BLOCKED_SIGNED_DESC : IOS_PURCHASE_BLOCKED_UNKNOWN_DESC}
            isFirstCheck={contract.isLoading}
            onCheckAgain={async () => {
              if (await contract.retry()) setBlockedByWechat(false);
            }}
          />
          <Help onPress={help} />
        </AppStoreDialog>
      ) : (
        <AppStoreDialog title="App Store 购买" mayClose={mayClose} onClose={onClose}>
          <PurchaseOffer
            name={title || '会员套餐'}
            price={price}
            note="订阅将通过 Apple ID 扣款。您可在 iPhone 设置中管理或取消订阅。"
            isSettling={isSettling}
            canBuy={productId !== undefined}
            onBuy={() => void confirm()}
          />
          <Button disabled={isSettling} onClick={manageSubscriptions}>
            管理订阅
          </Button>
          <Help disabled={isSettling} onPress={help} />
        </AppStoreDialog>
      )}
      <GeneralModal
        visible={asksForHelp}
        onClose={() => setAsksForHelp(false)}
        title="联系客服"
        width={300}
        singleButton
        confirmText="知道了"
        onConfirm={() => setAsksForHelp(false)}
        formContent={
          <div className={styles.help}>
            <p>扫码添加客服微信，我们会协助你处理订阅问题</p>
            <img src={SUPPORT_WECHAT_QR_URI} width={160} height={160} alt="客服微信二维码" />
          </div>
        }
      />
    </>
  );
}

const Help = ({ disabled = false, onPress }: { disabled?: boolean; onPress: () => void }) => (
  <Button tone="quiet" aria-label="需要帮助，联系客服" disabled={disabled} onClick={onPress}>
    需要帮助？
  </Button>
);

interface BlockedProps {
  text: string;
  isFirstCheck: boolean;
  onCheckAgain: () => Promise<void>;
}

/** Explains why the purchase is blocked and how to continue, so that the user does not pay twice. */
function Blocked({ text, isFirstCheck, onCheckAgain }: BlockedProps) {
  const auth = useAuthStore();
  const openExternal = useOpenExternalUrl();
  const [isRepeating, setRepeating] = useState(false);
  const isChecking = isFirstCheck || isRepeating;
  const openCentre = () => {
    const { authData, isAuthenticated } = auth.getState();
    if (!authData || !isAuthenticated) return showGlobalToast('登录态已失效，请重新登录', 'warning');
    openExternal(buildAuthenticatedWebUrl(authData, NAVIGATION_ROUTES.CREDIT_MODAL, getEnvVar('DOMAIN', '')));
  };
  const checkAgain = async () => {
    setRepeating(true);
    await onCheckAgain();
    setRepeating(false);
  };
  return (
    <>
      <p>{text}</p>
      {isChecking ? (
        <LoadingComponent isModal={false} displayText={IOS_PURCHASE_CHECKING_TEXT} />
      ) : (
        <Button tone="primary" onClick={openCentre}>
          {IOS_PURCHASE_BLOCKED_MANAGE_CTA}
        </Button>
      )}
      <Button disabled={isChecking} onClick={() => void checkAgain()}>
        {IOS_PURCHASE_BLOCKED_RETRY_CTA}
      </Button>
    </>
  );
}
