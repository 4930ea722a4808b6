/*
 * Lets the user pick one plan from a radio group and shows that plan's features and purchase
 * button below. The plans arrive from `usePlans` with prices and offers worked out, so the one
 * state kept here is the chosen tier. A press on the button hands the package of the shown plan to
 * `onPurchase`.
 */
import { useState } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { formatCount } from '@/platform/format-count';
import { Coins } from '../Coins';
import { MEMBER_TYPE_MAP } from '../display-tier';
import { formatPrice } from '../prices';
import type { MemberPackage } from './api';
import type { PaidTier } from './paid-plans';
import { Included, PlanDescription, PlanFooter } from './PlanParts';
import styles from './plans.module.css';
import type { Period, Plan } from './use-plans';

interface CompactPlansProps {
  plans: readonly Plan[];
  period: Period;
  onPurchase: (packageInfo: MemberPackage) => void;
}

/** The plans on narrow pages: a short card for each, and details of the selected one below. */
export function CompactPlans({ plans, period, onPurchase }: CompactPlansProps) {
  // Holds the tier and not the plan, so the choice carries over when another `period` swaps the
  // packages.
  const [chosen, setChosen] = useState<PaidTier>('premium');
  const unit = period === 'yearly' ? '年' : '月';
  // `plans` runs from the lowest to the highest tier, so if the chosen one is absent the highest
  // available is shown: with basic and standard left, standard. The buttons compare with this plan
  // and not with `chosen`, so one of them is still checked.
  const plan = plans.find(({ info }) => info.tier === chosen) ?? plans.at(-1);
  // Reached when `plans` is empty, as there is then nothing to select.
  if (!plan) return null;
  return (
    <div className={styles.compact}>
      <ControlGroup role="radiogroup" label="会员套餐" className={styles.choices}>
        {plans.toReversed().map(({ info, packageInfo, points, originalPrice, isCurrent }) => (
          <button
            key={info.tier}
            type="button"
            role="radio"
            aria-checked={info.tier === plan.info.tier}
            className={styles.choice}
            data-tier={info.tier}
            onClick={() => setChosen(info.tier)}
          >
            {isCurrent ? <span className={styles.corner}>当前</span> : null}
            <span className={styles.badge}>{MEMBER_TYPE_MAP[info.rank]}</span>
            <span className={styles.price}>
              ¥<b>{formatPrice(packageInfo.member_price, 1)}</b> /{unit}
            </span>
            {originalPrice ? (
              <s>
                ¥ {formatPrice(originalPrice, 0)}/{unit}
              </s>
            ) : null}
            <span className={styles.points}>
              <Coins count={1} size={14} />
              {formatCount(points)} 小鱼干
            </span>
          </button>
        ))}
      </ControlGroup>
      <section data-tier={plan.info.tier} className={styles.chosen}>
        <Included name={plan.info.includes} />
        <PlanDescription text={plan.packageInfo.description} />
        <PlanFooter plan={plan} onPress={() => onPurchase(plan.packageInfo)} />
      </section>
    </div>
  );
}
