/*
 * Shows a bubble with the first-month discount and a countdown to its end. The component separates
 * an offer that is over, which it reports through `onDismiss`, from one that just cannot be shown
 * at the moment, for which it renders nothing and stays silent. `Offer` reads the prices itself
 * and `Countdown` keeps its own clock, so the ticks do not render the whole bubble again.
 */
import { ChevronRight, X } from 'lucide-react';
import { useEffect, useState, type CSSProperties } from 'react';
import { optionalData, useReading } from '@/core/reading';
import { useStorage } from '@/core/storage';
import { useIsPhone } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isIOS } from '@/platform/platform';
import { twoDigits } from '@/platform/time/digits';
import { useDiscountEnd } from '../discount-window';
import { getPurchasableVipInfo } from '../plans/api';
import { calculateDiscountZhe, formatPrice } from '../prices';
import { useCreditContext } from '../store';
import styles from './promo.module.css';

/** The storage key that is true once the user has hidden the offer permanently. */
const MEMBERSHIP_PROMO_BUBBLE_HIDE_FOREVER = 'membershipPromoBubbleHideForever';

interface MembershipPromoBubbleProps {
  /** Opens the membership centre. */
  onPressCta: () => void;
  /** Called when there is no offer (any more), so that the reserved space can be removed. */
  onDismiss: () => void;
  /** The position of the pointer's left end. */
  pointerLeft?: number;
}

/** Advertises the discount for the first month while this user has it. */
export function MembershipPromoBubble({
  onPressCta,
  onDismiss,
  pointerLeft = 43,
}: MembershipPromoBubbleProps) {
  const { value: isHiddenForever, loading: isReading } = useStorage<boolean>(
    MEMBERSHIP_PROMO_BUBBLE_HIDE_FOREVER,
  );
  // Until the account is there, a missing discount end proves nothing, so it must not count as the
  // end of the offer.
  const isLoaded = useCreditContext((state) => state.account !== null);
  const isSignedIn = useNavigationContext(({ userInfo }) => Boolean(userInfo?.user_id));
  const isNarrow = useIsPhone();
  const end = useDiscountEnd();
  // Kept in memory only: the close button does not write the storage key, and a newly mounted
  // bubble starts open.
  const [isClosed, setClosed] = useState(false);
  const isOver = isHiddenForever === true || isClosed || isIOS() || (isLoaded && end === null);

  // Also runs again if `onDismiss` changes while the offer is over, so the callback must tolerate
  // repeated calls.
  useEffect(() => {
    if (isOver) onDismiss();
  }, [isOver, onDismiss]);
  // Waiting for the storage keeps a permanently hidden bubble from flashing up. The check of `end`
  // covers the time before the account has loaded and gives `Countdown` a number.
  if (isOver || end === null || isReading || isNarrow || !isSignedIn) return null;
  return (
    <section
      className={styles.bubble}
      aria-label="专享特惠券"
      style={{ '--pointer': `${pointerLeft}px` } as CSSProperties}
    >
      <header>
        <span className={styles.badge}>专享特惠券</span>
        <b className={styles.headline}>超低折扣专享优惠</b>
        <button
          type="button"
          className={styles.close}
          aria-label="关闭优惠"
          onClick={() => {
            console.warn('用户关闭折扣气泡');
            // Makes `isOver` true, and the effect above then calls `onDismiss`.
            setClosed(true);
          }}
        >
          <X size={14} aria-hidden />
        </button>
      </header>
      <div className={styles.offer}>
        <div>
          <Offer />
          <Countdown end={end} />
        </div>
        <button type="button" onClick={onPressCta}>
          立即开通
          <ChevronRight size={14} aria-hidden />
        </button>
      </div>
    </section>
  );
}

function Offer() {
  const data = optionalData(
    useReading(['credit', 'member-packages'], getPurchasableVipInfo, { freshForMs: 600_000 }),
  );
  const packageInfo = data?.items.find(({ member_key }) => member_key === 'basic_monthly_discount');
  // 39 yuan is shown while the package is not available or has no positive price.
  const price = packageInfo && packageInfo.member_price > 0 ? packageInfo.member_price : 39;
  const original = packageInfo?.member_original_price;
  // The discount comes from the package's own price, not from the fallback above: 39 instead of 49
  // yuan gives 8. A missing price yields 0 and equal prices yield false, and both end in 6.8.
  const zhe = (original !== price && calculateDiscountZhe(original, packageInfo?.member_price)) || 6.8;
  return (
    <p>
      首月会员 <b>{formatPrice(price)}元</b> 起，低至 <b>{zhe}折</b>！
    </p>
  );
}

function Countdown({ end }: { end: number }) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    // Each tick reads the clock anew instead of subtracting a second, so late ticks add no error.
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  // Stays at zero once `end` has passed, so no negative time appears.
  const seconds = Math.max(0, end - now) / 1000;
  // 3725 seconds become 1, 2 and 5, shown as 01, 02 and 05. Hours are not wrapped at 24, so 90000
  // seconds count as 25 hours.
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) =>
    twoDigits(Math.floor(part)),
  );
  return (
    <p className={styles.left}>
      优惠即将失效
      <span role="timer" aria-label={`还剩 ${parts.join(':')}`}>
        {parts.map((part, index) => (
          // The order of hours, minutes and seconds never changes.
          <i key={index}>{part}</i>
        ))}
      </span>
    </p>
  );
}
