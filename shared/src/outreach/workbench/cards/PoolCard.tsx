import { memo, useRef, type ComponentType } from 'react';
import { useNearView } from '@/design/controls/scroll';
import { poolCompanyName, resolveMemberCardRenderKind, type PoolCardKind } from '../model/pool-status';
import { OutreachApprovalPoolCard } from './OutreachApprovalPoolCard';
import styles from './pool-card.module.css';
import { OutreachPendingPoolCard } from './OutreachPendingPoolCard';
import { OutreachProgressPoolCard } from './OutreachProgressPoolCard';
import type { PoolCardProps } from './props';
import { OutreachAgentReviewPoolCard } from './OutreachAgentReviewPoolCard';

const CARDS: Record<PoolCardKind, ComponentType<PoolCardProps>> = {
  review: OutreachAgentReviewPoolCard,
  approval: OutreachApprovalPoolCard,
  progress: OutreachProgressPoolCard,
  pending: OutreachPendingPoolCard,
};

/** A company of a pool, whatever its state: the only card that the board knows. It flashes when a batch is done with it. */
export const PoolCard = memo(function PoolCard(props: PoolCardProps) {
  const Card = CARDS[resolveMemberCardRenderKind(props.member)];
  const place = useRef<HTMLDivElement>(null);
  const isNear = useNearView(place);
  const status = props.batchStatus?.trim().toLowerCase();
  return (
    <div
      ref={place}
      className={styles.place}
      data-done={status === 'succeeded' || status === 'failed' || undefined}
    >
      {isNear ? <Card {...props} /> : <h3 className={styles.ahead}>{poolCompanyName(props.member)}</h3>}
    </div>
  );
});
