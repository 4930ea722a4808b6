import { PointsCoin } from '@/design/icons-product';
import { usePointsToSpend } from '../use-points-to-spend';
import styles from './points-badge.module.css';
import { useMobileChatCreditPress } from './use-mobile-chat-credit-press';

/** What the user can spend, in the headers of the phone's chats; a press leads to more. */
export function PointsBadge({ isNarrow = false }: { isNarrow?: boolean }) {
  const points = usePointsToSpend();
  const { handleCreditPress, creditModals } = useMobileChatCreditPress();
  return (
    <>
      <button
        type="button"
        className={styles.points}
        data-narrow={isNarrow || undefined}
        aria-label="积分"
        onClick={handleCreditPress}
      >
        <PointsCoin size={16} />
        {points}
      </button>
      {creditModals}
    </>
  );
}
