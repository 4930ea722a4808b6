import { isSwitchedOn } from '@/core/settings';
import { SegmentedControl } from '@/design/controls/segments';
import { useDiscountEnd } from '../discount-window';
import { getAppStore } from '../phone/app-store';
import type { Period } from '../plans/use-plans';
import styles from './centre.module.css';

/** The visible offers; extra points have their own tab only on narrow pages. */
type OfferTab = Period | 'points';

interface SegmentsProps {
  tab: OfferTab;
  isCompact: boolean;
  hasAddOn: boolean;
  onChange: (tab: OfferTab) => void;
}

const label = (text: string, tag: string, isSpecial = false) => (
  <span className={styles.period}>
    {text}
    <em data-special={isSpecial || undefined}>{tag}</em>
  </span>
);

export function Segments({ tab, isCompact, hasAddOn, onChange }: SegmentsProps) {
  const hasDiscount = useDiscountEnd() !== null;
  const monthly = label('连续包月', hasDiscount ? '6.8折起' : '8.5折起', hasDiscount);
  return (
    <SegmentedControl<OfferTab>
      label="购买方式"
      fills
      className={styles.periods}
      segments={[
        ...(isSwitchedOn('ENABLE_MONTHLY_PRICE') ? [{ value: 'monthly' as const, label: monthly }] : []),
        { value: 'yearly', label: label(getAppStore() ? '连续包年' : '按年购买', '8.2折起') },
        ...(isCompact && hasAddOn ? [{ value: 'points' as const, label: '加量包' }] : []),
      ]}
      value={tab}
      onChange={onChange}
    />
  );
}
