import { useReading } from '@/core/reading';
import { isIOS, isWebAndDesktop } from '@/platform/platform';
import { useDiscountEnd } from '../discount-window';
import { displayTierOf } from '../display-tier';
import { useCreditContext } from '../store';
import { getMemberRenewalQuote, type MemberPackage } from './api';
import { offerOf, type Offer } from './offers';
import { PAID_PLANS } from './paid-plans';
import { useTimeline } from './use-timeline';

export type Period = 'monthly' | 'yearly';

export interface Plan {
  info: (typeof PAID_PLANS)[number];
  sold: MemberPackage;
  offer: Offer | null;
  isCurrent: boolean;
  /** The amount on the button, in yuan. */
  toPay: number;
  /** The points for the whole period. */
  points: number;
  /** The struck-through price; null without a discount. */
  originalPrice: number | null;
}

interface Plans {
  plans: Plan[];
  /** The content of the trial's card. */
  trial: { sold: MemberPackage | undefined; offer: Offer | null };
  /** Whether the first month is discounted. */
  hasDiscount: boolean;
}

/** The plans of a period, with the offers for this user. */
export function usePlans(packages: readonly MemberPackage[], period: Period, isCompact: boolean): Plans {
  const tier = useCreditContext(({ account }) => displayTierOf(account));
  const hasEnded = useCreditContext(({ account }) => account?.member_expired === true);
  const hasDiscount = useDiscountEnd() !== null;
  const queuedMonths = useTimeline().data?.queue_total_months ?? 0;
  const soldAs = (key: string) => packages.find(({ member_key }) => member_key === key);
  const kind = period === 'monthly' && hasDiscount ? 'monthly_discount' : period;

  const enableRenewal = !isIOS();
  const current = PAID_PLANS.find(({ rank }) => rank === tier);
  const renewed = current && enableRenewal ? soldAs(`${current.tier}_${kind}`)?.member_key : undefined;
  const quote = useReading(renewed ? ['credit', 'renewal-quote', renewed] : null, () =>
    getMemberRenewalQuote(renewed ?? ''),
  );

  const situation = { tier, hasEnded, queuedMonths, enableRenewal, allowDowngrade: isWebAndDesktop() };
  const plans = PAID_PLANS.flatMap((info): Plan[] => {
    const sold = soldAs(`${info.tier}_${kind}`);
    if (!sold) return [];
    const { member_price: price, member_original_price: original, member_points } = sold;
    const isCurrent = info.rank === tier;
    return [
      {
        info,
        sold,
        isCurrent,
        offer: offerOf(info.rank, situation, isCompact),
        toPay: (isCurrent && quote.data?.pay_amount) || price,
        points: (member_points ?? 0) * (period === 'yearly' ? 12 : 1),
        originalPrice: hasDiscount && original && original !== price ? original : null,
      },
    ];
  });
  return { plans, hasDiscount, trial: { sold: soldAs('free'), offer: offerOf(0, situation) } };
}
