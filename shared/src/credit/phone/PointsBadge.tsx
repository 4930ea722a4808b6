import { PointsCoin } from '@/design/icons-product';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import type { UserInfo } from '@/navigation/types';
import { useCreditContext } from '../store';
import styles from './points-badge.module.css';
import { useMobileChatCreditPress } from './use-mobile-chat-credit-press';

/** Members of an organisation spend its quota, everybody else their own points. */
const spendsQuota = (user: UserInfo | null): boolean =>
  isInActiveOrganization(user) && user?.org_role === 'member';

/** What the user can spend, in the headers of the phone's chats; a press leads to more. */
export function PointsBadge({ isNarrow = false }: { isNarrow?: boolean }) {
  const user = useNavigationContext((state) => state.userInfo);
  const points = useCreditContext(({ credit, quotaEnabled, remainingQuota }) =>
    quotaEnabled && spendsQuota(user) ? remainingQuota : credit,
  );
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
        {points.toLocaleString('zh-CN')}
      </button>
      {creditModals}
    </>
  );
}
