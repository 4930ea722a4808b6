import { Info } from 'lucide-react';
import { isUnlimited } from '@/credit/member-type';
import { useCreditContext } from '@/credit/store';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { useMorePointsText } from '@/credit/use-points-to-spend';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import styles from './banners.module.css';
import type { OutreachPointsHoldBannerProps } from './props';

const POINTS_LOW_THRESHOLD = 100;

/** Warns that mails are held for lack of points, or soon will be. */
export function OutreachPointsHoldBanner({ heldSteps, pointsBalance }: OutreachPointsHoldBannerProps) {
  const openMembershipCenter = useOpenMembershipCenter();
  const hasQuota = useCreditContext((state) => state.quotaEnabled);
  // In an organisation the button opens its points, not the shop.
  const isInOrganization = useNavigationContext(({ userInfo }) => isInActiveOrganization(userInfo));
  const pointsActionText = useMorePointsText();
  const hasUnlimitedPoints = useCreditContext(({ account }) => isUnlimited(account)) && !hasQuota;
  const isLow = !hasUnlimitedPoints && pointsBalance !== null && pointsBalance < POINTS_LOW_THRESHOLD;
  if (heldSteps <= 0 && !isLow) return null;
  return (
    <div className={styles.points} role="status">
      <Info size={16} aria-hidden />
      <p>
        {heldSteps > 0 ? (
          <>
            小鱼干不足，<b>{heldSteps}</b> 封开发信已暂停发送；{pointsActionText}后 10 分钟内自动补发。
          </>
        ) : (
          <>
            小鱼干仅剩 <b>{pointsBalance}</b>，低于 {POINTS_LOW_THRESHOLD}
            ，今天的开发信可能发不出去；建议先{pointsActionText}避免中断。
          </>
        )}{' '}
        <button type="button" onClick={openMembershipCenter}>
          {hasQuota || isInOrganization ? '查看积分' : '去充值'}
        </button>
      </p>
    </div>
  );
}
