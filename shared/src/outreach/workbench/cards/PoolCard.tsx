import { memo, type ComponentType } from 'react';
import { resolveMemberCardRenderKind, type PoolCardKind } from '../model/pool-status';
import { OutreachApprovalPoolCard } from './ApprovalCard';
import styles from './flash.module.css';
import { OutreachPendingPoolCard } from './PendingCard';
import { OutreachProgressPoolCard } from './ProgressCard';
import type { PoolCardProps } from './props';
import { OutreachAgentReviewPoolCard } from './ReviewCard';

const CARDS: Record<PoolCardKind, ComponentType<PoolCardProps>> = {
  review: OutreachAgentReviewPoolCard,
  approval: OutreachApprovalPoolCard,
  progress: OutreachProgressPoolCard,
  pending: OutreachPendingPoolCard,
};

/** A company of a pool, whatever its state: the only card that the board knows. It flashes when a batch is done with it. */
export const PoolCard = memo(function PoolCard(props: PoolCardProps) {
  const Card = CARDS[resolveMemberCardRenderKind(props.member)];
  const status = props.batchStatus?.trim().toLowerCase();
  return (
    <div className={styles.place} data-done={status === 'succeeded' || status === 'failed' || undefined}>
      <Card {...props} />
    </div>
  );
});
