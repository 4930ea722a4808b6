/*
 * Shows the membership plans of one period, either as a row of full cards led by the free trial
 * or, on compact pages, through `CompactPlans` without the trial. `usePlans` derives prices,
 * points and offers from the packages, and the cards here mostly lay them out. A press in a card's
 * footer comes back through `onPurchase` with the package that the card displays.
 */
import { ArrowLeft, FishingHook } from 'lucide-react';
import { formatCount } from '@/platform/format-count';
import { Coins } from '../Coins';
import { MEMBER_TYPE_MAP } from '../display-tier';
import { formatPrice } from '../prices';
import type { MemberPackage } from './api';
import { CompactPlans } from './CompactPlans';
import { Included, PlanBadge, PlanCardShell, PlanDescription, PlanFooter } from './PlanParts';
import { PlanRow } from './PlanRow';
import styles from './plans.module.css';
import { usePlans, type Period, type Plan } from './use-plans';

interface MembershipPlanCardsProps {
  packages: readonly MemberPackage[];
  period: Period;
  isCompact: boolean;
  onPurchase: (packageInfo: MemberPackage) => void;
}

/** The available plans, each with the action open to this user: buy, renew, or buy to follow. */
export function MembershipPlanCards({ packages, period, isCompact, onPurchase }: MembershipPlanCardsProps) {
  // Runs before the branch below because hooks must be called in the same order on each render.
  // `isCompact` goes in too, since it changes which offers the plans get.
  const { plans, trial, hasDiscount } = usePlans(packages, period, isCompact);
  if (isCompact) return <CompactPlans plans={plans} period={period} onPurchase={onPurchase} />;
  return (
    <PlanRow>
      <TrialCard
        packageInfo={trial.packageInfo}
        state={trial.offer?.kind === 'state' ? trial.offer.text : null}
      />
      {plans.map((plan) => (
        <PlanCard
          key={plan.info.tier}
          plan={plan}
          period={period}
          hasCoupon={hasDiscount && period === 'monthly'}
          onPurchase={onPurchase}
        />
      ))}
    </PlanRow>
  );
}

/**
 * The trial cannot be bought from its card, so the footer holds a text or nothing.
 * `MembershipPlanCards` can use this constant above its definition because it renders after the
 * module has been evaluated.
 */
const TrialCard = ({
  packageInfo,
  state,
}: {
  /**
   * Undefined if the packages contain no "free" entry. The card then shows 500 points and no
   * feature list.
   */
  packageInfo: MemberPackage | undefined;
  /**
   * Null for users with a paid tier, for whom `offerOf` returns no trial offer.
   */
  state: string | null;
}) => (
  <PlanCardShell
    tier="free"
    title={MEMBER_TYPE_MAP[0]}
    footer={state ? <p className={styles.state}>{state}</p> : null}
  >
    <PlanBadge title={MEMBER_TYPE_MAP[0]} />
    <p className={styles.motto}>限时使用</p>
    <p className={styles.price}>
      ¥ <b>0</b> /月
    </p>
    <p className={styles.points}>
      <FishingHook size={20} aria-hidden />
      赠送 <b>{packageInfo?.member_points ?? 500}</b> 小鱼干 · 7天试用
    </p>
    <p className={styles.included}>
      限时体验 <span className={styles.chip}>高级会员</span> 全部功能
    </p>
    <PlanDescription text={packageInfo?.description} />
  </PlanCardShell>
);

interface PlanCardProps {
  plan: Plan;
  period: Period;
  /**
   * Permits the coupon; the card still leaves it out if nothing is saved.
   */
  hasCoupon: boolean;
  onPurchase: (packageInfo: MemberPackage) => void;
}
function PlanCard({ plan, period, hasCoupon, onPurchase }: PlanCardProps) {
  const { info, packageInfo, isCurrent, points, originalPrice } = plan;
  const unit = period === 'yearly' ? '年' : '月';
  // Affects spacing and number format alone: a saving of 18 yuan reads "18.0" on the basic card
  // and "18" on the others.
  const isBasic = info.tier === 'basic';
  // 57 yuan reduced to 39 saves 18. A missing original counts as 0, which makes the result
  // negative, so the `saved > 0` check below also covers that case.
  const saved = (packageInfo.member_original_price ?? 0) - packageInfo.member_price;
  return (
    <PlanCardShell
      tier={info.tier}
      title={MEMBER_TYPE_MAP[info.rank]}
      cornerTag={isCurrent ? '当前' : undefined}
      footer={<PlanFooter plan={plan} digits={1} onPress={() => onPurchase(packageInfo)} />}
    >
      <PlanBadge title={MEMBER_TYPE_MAP[info.rank]} />
      <p className={styles.motto}>{info.motto}</p>
      <p className={styles.price}>
        {isBasic ? '¥ ' : '¥'}
        <b data-apart={!isBasic || undefined}>{formatPrice(packageInfo.member_price, 1)}</b>/{unit}
        {originalPrice ? (
          <s>
            {isBasic ? '¥' : '¥ '}
            {formatPrice(originalPrice, 0)}/{unit}
          </s>
        ) : null}
        {hasCoupon && saved > 0 ? (
          <span className={styles.coupon}>
            <i>券</i>
            立省 ¥ {isBasic ? saved.toFixed(1) : formatPrice(saved, 1)}
          </span>
        ) : null}
      </p>
      <p className={styles.points}>
        <Coins count={info.coins} />
        <b>{formatCount(points)}</b> 小鱼干/{unit}
      </p>
      {info.includes ? (
        <div className={styles.more}>
          <ArrowLeft size={14} aria-hidden />
          <Included name={info.includes} />
        </div>
      ) : null}
      <PlanDescription text={packageInfo.description} />
    </PlanCardShell>
  );
}
