import { PointsCoin } from '@/design/icons-product';
import { usePointsToSpend } from '../use-points-to-spend';
import styles from './points-badge.module.css';
import { useMobileChatCreditPress } from './use-mobile-chat-credit-press';

/** The user's available points in the headers of phone chats. Opens points details or the membership centre. */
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
