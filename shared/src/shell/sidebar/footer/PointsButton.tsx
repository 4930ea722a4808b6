/*
 * Renders the account's figures from usePointsFigures as one large button, with an optional
 * promotion ribbon above and a retry button below. The caller decides about the promotion and what
 * a press on the large button opens.
 */
import { DiscountLabel } from '@/design/controls/card';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { DOUBLE11_DISCOUNT_LABEL } from '@/credit/double11-promo';
import { PointsCoin, UnlimitedCoin } from '@/design/icons-product';
import styles from './footer.module.css';
import { usePointsFigures } from './use-points-figures';

/** Shows tier, points and free background checks; opens the membership centre. */
export function PointsButton({ hasPromo, onPress }: { hasPromo: boolean; onPress: () => void }) {
  const { tier, isUnlimited, points, freeChecks, failure, retry } = usePointsFigures();
  // The retry button stands beside the large button, not inside it: nested buttons are invalid
  // HTML, and a press on retry must not open the membership centre as well. An empty tier and null
  // free checks leave their elements out, while 0 free checks are still shown as a number.
  return (
    <div className={styles.points}>
      {hasPromo ? (
        <div className={styles.ribbon}>
          <DiscountLabel
            text={DOUBLE11_DISCOUNT_LABEL}
            width={164}
            fontSize={12}
            fontWeight="600"
            transform="-4deg"
            tailSide="right"
          />
        </div>
      ) : null}
      <GeneralPressable
        className={classes(styles.pointsButton, failure !== null && styles.withFailure)}
        focusRing="inset"
        onPress={onPress}
      >
        <span className={styles.balance}>
          {tier ? <span className={styles.tier}>{tier}</span> : null}
          {isUnlimited ? <UnlimitedCoin size={16} /> : <PointsCoin size={16} />}
          <b data-unlimited={isUnlimited || undefined}>{points}</b>
        </span>
        {freeChecks === null ? null : <span className={styles.checks}>{`免费背调： ${freeChecks} 次`}</span>}
      </GeneralPressable>
      {failure ? (
        <button type="button" className={styles.failure} onClick={retry}>
          {failure}
        </button>
      ) : null}
    </div>
  );
}
