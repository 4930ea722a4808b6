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
import type { PointsPackage } from '../payment/api';
import { CreditQrcodeModal } from '../payment/CreditQrcodeModal';
import { phoneStore } from '../phone/phone-store';
import { getPurchasableVipInfo, type MemberPackage } from '../plans/api';
import { MembershipPlanCards } from '../plans/MembershipPlanCards';
import type { Period } from '../plans/use-plans';
import { useCreditContext } from '../store';
import { AccountCard, type AccountDialog } from './AccountCard';
import { AddOn } from './AddOn';
import { BackgroundCheckQuotaCard } from './BackgroundCheckQuotaCard';
import styles from './centre.module.css';
import { Promotion } from './Promotion';
import { CreditSubscriptionModal } from '../subscription/CreditSubscriptionModal';
import { Segments, type Shelf } from './Segments';
import { MemberTimeline } from './timeline/MemberTimeline';
import { useChoice } from './use-choice';
import { useFigures } from './use-figures';

const IosMemberPurchaseModal = lazyPart(
  async () => (await import('../phone/IosMemberPurchaseModal')).IosMemberPurchaseModal,
);
const IosPointsPurchaseModal = lazyPart(
  async () => (await import('../phone/IosPointsPurchaseModal')).IosPointsPurchaseModal,
);
const IosSubscriptionModal = lazyPart(
  async () => (await import('../phone/IosSubscriptionModal')).IosSubscriptionModal,
);

/** The iPhone's store wants to know what is bought, not how it is paid. */
type StoreChoice = { member: MemberPackage } | { points: PointsPackage; count: number };

/** Where memberships and points are bought. It fills a dialog, a page, or the client's preview. */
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
      <Loaded reading={useFigures()} name="会员信息">
        {() => <Shop />}
      </Loaded>
    </div>
  );
}

function Shop() {
  const isCompact = useIsPhone();
  const tier = useCreditContext(({ account }) => displayTierOf(account));
  const refreshCredit = useCreditContext((state) => state.refreshCredit);
  const [shelf, setShelf] = useState<Shelf>(isSwitchedOn('ENABLE_MONTHLY_PRICE') ? 'monthly' : 'yearly');
  const [period, setPeriod] = useState<Period>(shelf === 'monthly' ? 'monthly' : 'yearly');
  const [dialog, setDialog] = useState<AccountDialog | null>(null);
  const { choice, setChoice, keepChoice } = useChoice();
  const store = phoneStore();
  const [inStore, setInStore] = useState<StoreChoice | null>(null);
  const packages = useReading(['credit', 'member-packages'], getPurchasableVipInfo);
  const hasAddOn = tier > 0 && tier !== UNLIMITED_TIER;
  // Wide, the points stand below the plans.
  const showsAddOn = hasAddOn && (!isCompact || shelf === 'points');
  const leave = () => {
    setChoice(null);
    setInStore(null);
  };
  const [purchases, setPurchases] = useState(0);
  const finish = () => {
    leave();
    setPurchases(purchases + 1);
  };
  const finishInStore = () => {
    finish();
    showGlobalToast('支付成功', 'success');
  };
  const close = () => setDialog(null);

  const buy = (member: MemberPackage) => {
    if (store) return setInStore({ member });
    const { member_key: memberKey, member_type, member_price: amount } = member;
    // What is less than the membership that runs follows it once; everything else renews itself each month.
    const isDowngrade = rankOf(member_type) < tier;
    const way = period === 'monthly' && !isDowngrade ? 'contract' : 'single';
    setChoice({ purchase: { kind: 'member', memberKey, way }, amount });
  };
  return (
    <>
      <AccountCard
        onOpen={(next) => {
          // It may have been signed or ended on the phone meanwhile.
          if (next === 'subscription') void refreshCredit();
          setDialog(next);
        }}
      />
      <BackgroundCheckQuotaCard />
      <Promotion isCompact={isCompact} />
      <Segments
        shelf={isCompact && hasAddOn ? shelf : period}
        isCompact={isCompact}
        hasAddOn={hasAddOn}
        onChange={(next) => {
          setShelf(next);
          if (next !== 'points') setPeriod(next);
        }}
      />
      {isCompact && showsAddOn ? null : (
        <Loaded reading={packages} name="会员套餐" loadingText="套餐加载中…">
          {({ items }) => (
            <MembershipPlanCards packages={items} period={period} isCompact={isCompact} onPurchase={buy} />
          )}
        </Loaded>
      )}
      {showsAddOn ? (
        // Whoever has bought some begins with one again.
        <AddOn
          key={purchases}
          isCompact={isCompact}
          onBuy={(points, count) => {
            if (store) return setInStore({ points, count });
            const { package_code: packageCode, package_price } = points;
            setChoice({ purchase: { kind: 'points', packageCode, count }, amount: count * package_price });
          }}
        />
      ) : null}

      <CreditDetailModal isOpen={dialog === 'ledger'} onClose={close} />
      {dialog === 'subscription' && !store ? (
        <CreditSubscriptionModal isCompact={isCompact} onClose={close} />
      ) : null}
      {store ? (
        <Suspense>
          {dialog === 'subscription' ? <IosSubscriptionModal onClose={close} /> : null}
          {inStore && 'member' in inStore ? (
            <IosMemberPurchaseModal
              store={store}
              packageInfo={inStore.member}
              onClose={leave}
              onSuccess={finishInStore}
            />
          ) : null}
          {inStore && 'points' in inStore ? (
            <IosPointsPurchaseModal
              store={store}
              packageInfo={inStore.points}
              count={inStore.count}
              onClose={leave}
              onSuccess={finishInStore}
            />
          ) : null}
        </Suspense>
      ) : null}
      <GeneralModal
        visible={dialog === 'timeline'}
        onClose={close}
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
        onClose={leave}
        onReadAgreement={keepChoice}
        onSuccess={finish}
        onError={(text) => {
          leave();
          showGlobalToast(text, 'error');
        }}
      />
    </>
  );
}
