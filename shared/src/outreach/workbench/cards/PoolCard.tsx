import { memo, useRef, type ComponentType } from 'react';
import { useNearView } from '@/design/controls/scroll';
import { useRemoveDecidedDrafts } from '../drafts/remove-decided-drafts';
import { poolCompanyName, resolveMemberCardRenderKind, type PoolCardKind } from '../model/pool-status';
import { OutreachApprovalPoolCard } from './OutreachApprovalPoolCard';
import styles from './pool-card.module.css';
import { resolveEnrolledLabel } from '../model/clock';
import { OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import { OutreachProgressPoolCard } from './OutreachProgressPoolCard';
import type { PoolCardProps } from './props';
import { OutreachAgentReviewPoolCard } from './OutreachAgentReviewPoolCard';

/** A company whose plan is not ready yet. */
const OutreachPendingPoolCard = (props: PoolCardProps) => (
  <OutreachPoolCardChrome card={props} timeLabel={resolveEnrolledLabel(props.member.enrolled_at)} />
);

const CARDS: Record<PoolCardKind, ComponentType<PoolCardProps>> = {
  review: OutreachAgentReviewPoolCard,
  approval: OutreachApprovalPoolCard,
  progress: OutreachProgressPoolCard,
  pending: OutreachPendingPoolCard,
};

/** The card of a company, in any status. Flashes when a batch has finished with it. */
export const PoolCard = memo(function PoolCard(props: PoolCardProps) {
  const Card = CARDS[resolveMemberCardRenderKind(props.member)];
  useRemoveDecidedDrafts(props.member.plan);
  const container = useRef<HTMLDivElement>(null);
  const isNear = useNearView(container);
  const status = props.batchStatus?.trim().toLowerCase();
  return (
    <div
      ref={container}
      className={styles.container}
      data-done={status === 'succeeded' || status === 'failed' || undefined}
    >
      {isNear ? <Card {...props} /> : <h3 className={styles.placeholder}>{poolCompanyName(props.member)}</h3>}
    </div>
  );
});
