/*
 * Joins the packages from the server with the client's `PAID_PLANS` and the user's membership into
 * plans that are ready to show. The period and a running discount select the package of a tier,
 * and `offerOf` then decides its action. The renewal quote, the timeline and the App Store
 * subscription are read separately, with fallbacks that let the plans show without them.
 */
import { optionalData, useReading } from '@/core/reading';
import { isIOS, isWebAndDesktop } from '@/platform/platform';
import { useOnReturn } from '@/platform/use-on-return';
import { useDiscountEnd } from '../discount-window';
import { displayTierOf } from '../display-tier';
import { getIosSubscription } from '../ios-subscription';
import { useCreditContext } from '../store';
import { getMemberRenewalQuote, type MemberPackage } from './api';
import { offerOf, type Offer } from './offers';
import { PAID_PLANS } from './paid-plans';
import { useTimeline } from './use-timeline';

/**
 * These values are also the endings of package keys, as in "basic_yearly".
 */
export type Period = 'monthly' | 'yearly';

export interface Plan {
  info: (typeof PAID_PLANS)[number];
  packageInfo: MemberPackage;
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
  trial: { packageInfo: MemberPackage | undefined; offer: Offer | null };
  /** Whether the first month is discounted. */
  hasDiscount: boolean;
}

/** The plans of a period, with the offers for this user. */
export function usePlans(packages: readonly MemberPackage[], period: Period, isCompact: boolean): Plans {
  const tier = useCreditContext(({ account }) => displayTierOf(account));
  const hasEnded = useCreditContext(({ account }) => account?.member_expired === true);
  const hasDiscount = useDiscountEnd() !== null;
  // Counts as 0 without a timeline, so the limit on queued months does not block a purchase then.
  const queuedMonths = optionalData(useTimeline())?.queue_total_months ?? 0;
  const findPackage = (key: string) => packages.find(({ member_key }) => member_key === key);
  // During a discount the monthly key for basic is "basic_monthly_discount"; yearly keys do not
  // change.
  const kind = period === 'monthly' && hasDiscount ? 'monthly_discount' : period;

  const enableRenewal = !isIOS();
  // Undefined for tiers 0 and 4, which have no entry in `PAID_PLANS`, so no quote is requested for
  // them.
  const current = PAID_PLANS.find(({ rank }) => rank === tier);
  const renewalKey =
    current && enableRenewal ? findPackage(`${current.tier}_${kind}`)?.member_key : undefined;
  const quote = useReading(renewalKey ? ['credit', 'renewal-quote', renewalKey] : null, () =>
    getMemberRenewalQuote(renewalKey ?? ''),
  );

  const allowDowngrade = isWebAndDesktop();
  // Only decides whether a lower tier can be bought.
  const iosSubscription = useReading(
    allowDowngrade && tier > 1 ? ['credit', 'ios-subscription'] : null,
    getIosSubscription,
  );
  // The user cancels it on the phone.
  useOnReturn(iosSubscription.retry);
  const iosStatus = optionalData(iosSubscription)?.subscription?.status;
  const membership = { tier, hasEnded, queuedMonths, enableRenewal, allowDowngrade, iosStatus };
  // A tier without a package for this period is left out. The ascending order of `PAID_PLANS` is
  // kept, and `CompactPlans` relies on it.
  const plans = PAID_PLANS.flatMap((info): Plan[] => {
    const packageInfo = findPackage(`${info.tier}_${kind}`);
    if (!packageInfo) return [];
    const { member_price: price, member_original_price: original, member_points } = packageInfo;
    const isCurrent = info.rank === tier;
    // The quoted amount applies to the current tier alone, and a missing or zero amount falls back
    // to the package price. Points are stored per month, so 2000 become 24000 for a year.
    return [
      {
        info,
        packageInfo,
        isCurrent,
        offer: offerOf(info.rank, membership, isCompact),
        toPay: (isCurrent && optionalData(quote)?.pay_amount) || price,
        points: (member_points ?? 0) * (period === 'yearly' ? 12 : 1),
        originalPrice: hasDiscount && original && original !== price ? original : null,
      },
    ];
  });
  // The trial's offer needs no `isCompact`, as `offerOf` returns for card 0 before it looks at
  // that flag.
  return { plans, hasDiscount, trial: { packageInfo: findPackage('free'), offer: offerOf(0, membership) } };
}
