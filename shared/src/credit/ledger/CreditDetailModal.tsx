import { useEffect } from 'react';
import { useIsGuest } from '@/core/auth';
import { GuestNotice } from '@/design/screen';
import { useCreditContext } from '@/credit/store';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import { MembersSubscription } from '../subscription/MembersSubscription';
import { usePointsToSpend } from '../use-points-to-spend';
import styles from './credit-detail.module.css';
import { LedgerPage } from './LedgerPage';

/** The points that the user can spend, and the ledger. */
export function CreditDetailModal({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const isCompact = useIsPhone();
  return (
    <GeneralModal
      visible={isOpen}
      onClose={onClose}
      title="积分详情"
      showButton={false}
      fromBottom={isCompact}
      glass={!isCompact}
      width={500}
      contentPadding={16}
      formContent={<Detail isCompact={isCompact} />}
    />
  );
}

function Detail({ isCompact }: { isCompact: boolean }) {
  const isGuest = useIsGuest();
  const isLoaded = useCreditContext((state) => state.creditLoaded);
  const points = usePointsToSpend();
  const refresh = useCreditContext((state) => state.refreshCredit);
  // Refreshes the balance together with the ledger, as assistants may have spent points.
  useEffect(() => void refresh(), [refresh]);
  return (
    <div data-compact={isCompact || undefined} className={styles.detail}>
      <div className={styles.head}>
        <p className={styles.balance}>
          剩余小鱼干
          <b>{isLoaded ? points : '--'}</b>
        </p>
        <MembersSubscription />
      </div>
      {/* Focusable, as the region scrolls separately. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex */}
      <div className={styles.ledger} role="region" aria-label="积分明细" tabIndex={0}>
        {isGuest ? <GuestNotice text="登录后查看你的小鱼干" /> : <LedgerPage page={1} />}
      </div>
    </div>
  );
}
