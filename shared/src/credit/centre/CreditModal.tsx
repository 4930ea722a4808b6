import { X } from 'lucide-react';
import { Suspense, useState } from 'react';
import { useReading } from '@/core/reading';
import { isSwitchedOn } from '@/core/settings';
import { IconButton } from '@/design/controls/button';
import { GeneralModal } from '@/design/controls/modal';
import { Loaded } from '@/design/screen';
import { showGlobalToast, useIsPhone, useScreenFlag } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getIsMobileParamFromWindow } from '@/routing/web-path';
import { displayTierOf, rankOf, UNLIMITED_TIER } from '../display-tier';
import { CreditDetailModal } from '../ledger/CreditDetailModal';
import { CreditQrcodeModal } from '../payment/CreditQrcodeModal';
import { getAppStore } from '../phone/app-store';
import { getPurchasableVipInfo, type MemberPackage } from '../plans/api';
import { MembershipPlanCards } from '../plans/MembershipPlanCards';
import type { Period } from '../plans/use-plans';
import { useCreditContext } from '../store';
import { AccountCard, type AccountDialog } from './AccountCard';
import { AddOn } from './AddOn';
import { AppStorePurchase, type AppStoreChoice } from './AppStorePurchase';
import { BackgroundCheckQuotaCard } from './BackgroundCheckQuotaCard';
import styles from './centre.module.css';
import { Promotion } from './Promotion';
import { CreditSubscriptionModal } from '../subscription/CreditSubscriptionModal';
import { Segments } from './Segments';
import { MemberTimeline } from './timeline/MemberTimeline';
import { usePurchaseChoice } from './use-purchase-choice';
import { useAccountData } from './use-account-data';

const IosSubscriptionModal = lazyPart(
  async () => (await import('../phone/IosSubscriptionModal')).IosSubscriptionModal,
);

/**
 * The membership centre, where users buy memberships and points. Used in a dialog, as a page, and in the client's
 * preview.
 */
export function CreditModal({ onClose }: { onClose?: () => void }) {
  const [isEmbedded] = useState(getIsMobileParamFromWindow);
  const isNarrow = useScreenFlag((screen) => screen.isMobileWeb);
  const close = () => {
    onClose?.();
    if (!onClose || isNarrow) navigation.navigate(NAVIGATION_ROUTES.CHAT);
  };
  return (
    <div className={styles.centre}>
      {isEmbedded ? null : (
        <header className={styles.head}>
          <h1>会员中心</h1>
          <IconButton Icon={X} label="关闭会员中心" onClick={close} />
        </header>
      )}
      <Loaded reading={useAccountData()} name="会员信息">
        {() => <Shop />}
      </Loaded>
    </div>
  );
}

function Shop() {
  const isCompact = useIsPhone();
  const tier = useCreditContext(({ account }) => displayTierOf(account));
  const refreshCredit = useCreditContext((state) => state.refreshCredit);
  const [period, setPeriod] = useState<Period>(isSwitchedOn('ENABLE_MONTHLY_PRICE') ? 'monthly' : 'yearly');
  const [isPointsTabOpen, setPointsTabOpen] = useState(false);
  const [dialog, setDialog] = useState<AccountDialog | null>(null);
  const { choice, setChoice, saveChoice } = usePurchaseChoice();
  const appStore = getAppStore();
  const [appStoreChoice, setAppStoreChoice] = useState<AppStoreChoice | null>(null);
  const packages = useReading(['credit', 'member-packages'], getPurchasableVipInfo);
  const hasAddOn = tier > 0 && tier !== UNLIMITED_TIER;
  // On phones the extra points have a tab of their own, on wide pages they are below the plans.
  const showsOnlyAddOn = isCompact && hasAddOn && isPointsTabOpen;
  const showsAddOn = showsOnlyAddOn || (hasAddOn && !isCompact);
  const closePurchase = () => {
    setChoice(null);
    setAppStoreChoice(null);
  };
  const [purchaseCount, setPurchaseCount] = useState(0);
  const finish = () => {
    closePurchase();
    setPurchaseCount(purchaseCount + 1);
  };
  const finishAppStorePurchase = () => {
    finish();
    showGlobalToast('支付成功', 'success');
  };
  const closeDialog = () => setDialog(null);

  const buy = (member: MemberPackage) => {
    if (appStore) return setAppStoreChoice({ member });
    const { member_key: memberKey, member_type, member_price: amount } = member;
    // A lower tier is a single purchase that starts after the current membership. All other monthly purchases renew
    // automatically.
    const isDowngrade = rankOf(member_type) < tier;
    const paymentWay = period === 'monthly' && !isDowngrade ? 'contract' : 'single';
    setChoice({ purchase: { kind: 'member', memberKey, way: paymentWay }, amount });
  };
  return (
    <>
      <AccountCard
        onOpen={(next) => {
          // The subscription may have changed on the phone meanwhile.
          if (next === 'subscription') void refreshCredit();
          setDialog(next);
        }}
      />
      <BackgroundCheckQuotaCard />
      <Promotion isCompact={isCompact} />
      <Segments
        tab={showsOnlyAddOn ? 'points' : period}
        isCompact={isCompact}
        hasAddOn={hasAddOn}
        onChange={(next) => {
          setPointsTabOpen(next === 'points');
          if (next !== 'points') setPeriod(next);
        }}
      />
      {showsOnlyAddOn ? null : (
        <Loaded reading={packages} name="会员套餐" loadingText="套餐加载中…">
          {({ items }) => (
            <MembershipPlanCards packages={items} period={period} isCompact={isCompact} onPurchase={buy} />
          )}
        </Loaded>
      )}
      {showsAddOn ? (
        // Resets the quantity after a purchase.
        <AddOn
          key={purchaseCount}
          isCompact={isCompact}
          onBuy={(points, count) => {
            if (appStore) return setAppStoreChoice({ points, count });
            const { package_code: packageCode, package_price } = points;
            setChoice({ purchase: { kind: 'points', packageCode, count }, amount: count * package_price });
          }}
        />
      ) : null}

      <CreditDetailModal isOpen={dialog === 'ledger'} onClose={closeDialog} />
      {dialog === 'subscription' && !appStore ? (
        <CreditSubscriptionModal isCompact={isCompact} onClose={closeDialog} />
      ) : null}
      {dialog === 'subscription' && appStore ? (
        <Suspense>
          <IosSubscriptionModal onClose={closeDialog} />
        </Suspense>
      ) : null}
      {appStore ? (
        <AppStorePurchase
          appStore={appStore}
          choice={appStoreChoice}
          onClose={closePurchase}
          onSuccess={finishAppStorePurchase}
        />
      ) : null}
      <GeneralModal
        visible={dialog === 'timeline'}
        onClose={closeDialog}
        title="会员生效时间线"
        showButton={false}
        glass
        fromBottom={isCompact}
        width={480}
        maxWidth="92%"
        contentPadding={20}
        formContent={<MemberTimeline />}
      />
      <CreditQrcodeModal
        purchase={choice?.purchase ?? null}
        amount={choice?.amount ?? 0}
        onClose={closePurchase}
        onReadAgreement={saveChoice}
        onSuccess={finish}
        onError={(text) => {
          closePurchase();
          showGlobalToast(text, 'error');
        }}
      />
    </>
  );
}
