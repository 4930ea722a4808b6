import { useEffect } from 'react';
import { useCreditContext } from '@/credit/store';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import { MembersSubscription } from '../subscription/MembersSubscription';
import { usePointsToSpend } from '../use-points-to-spend';
import styles from './credit-detail.module.css';
import { LedgerPage } from './LedgerPage';

/** How many points the user can still spend, and what the others went to. */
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
  const isKnown = useCreditContext((state) => state.creditLoaded);
  const left = usePointsToSpend();
  const refresh = useCreditContext((state) => state.refreshCredit);
  // The ledger below is read now: assistants may have spent points since the balance was.
  useEffect(() => void refresh(), [refresh]);
  return (
    <div data-compact={isCompact || undefined} className={styles.detail}>
      <div className={styles.head}>
        <p className={styles.balance}>
          剩余小鱼干
          <b>{isKnown ? left : '--'}</b>
        </p>
        <MembersSubscription />
      </div>
      {/* It scrolls by itself, so the keyboard must be able to reach it. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex */}
      <div className={styles.ledger} role="region" aria-label="积分明细" tabIndex={0}>
        <LedgerPage page={1} />
      </div>
    </div>
  );
}
