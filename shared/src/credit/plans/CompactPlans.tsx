import { useState } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { formatCount } from '@/platform/format-count';
import { Coins } from '../Coins';
import { MEMBER_TYPE_MAP } from '../display-tier';
import { formatPrice } from '../prices';
import type { MemberPackage } from './api';
import type { PaidTier } from './plan-looks';
import { Included, PlanDescription, PlanFooter } from './PlanParts';
import styles from './plans.module.css';
import type { Period, Plan } from './use-plans';

interface CompactPlansProps {
  plans: readonly Plan[];
  period: Period;
  onPurchase: (sold: MemberPackage) => void;
}

/** The plans on a narrow page: a short card for each, and all about the chosen one below. */
export function CompactPlans({ plans, period, onPurchase }: CompactPlansProps) {
  const [chosen, setChosen] = useState<PaidTier>('premium');
  const unit = period === 'yearly' ? '年' : '月';
  const plan = plans.find(({ look }) => look.tier === chosen) ?? plans.at(-1);
  if (!plan) return null;
  return (
    <div className={styles.compact}>
      <ControlGroup role="radiogroup" label="会员套餐" className={styles.choices}>
        {plans.toReversed().map(({ look, sold, points, originalPrice, isCurrent }) => (
          <button
            key={look.tier}
            type="button"
            role="radio"
            aria-checked={look.tier === plan.look.tier}
            className={styles.choice}
            data-tier={look.tier}
            onClick={() => setChosen(look.tier)}
          >
            {isCurrent ? <span className={styles.corner}>当前</span> : null}
            <span className={styles.badge}>{MEMBER_TYPE_MAP[look.rank]}</span>
            <span className={styles.price}>
              ¥<b>{formatPrice(sold.member_price, 1)}</b> /{unit}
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
      <section data-tier={plan.look.tier} className={styles.chosen}>
        <Included name={plan.look.includes} />
        <PlanDescription text={plan.sold.description} />
        <PlanFooter plan={plan} onPress={() => onPurchase(plan.sold)} />
      </section>
    </div>
  );
}
