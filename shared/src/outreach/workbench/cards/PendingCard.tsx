import { resolveEnrolledLabel } from '../model/clock';
import { PoolCardFrame } from './PoolCardFrame';
import type { PoolCardProps } from './props';

/** A company of which there is nothing to tell yet. */
export const OutreachPendingPoolCard = (props: PoolCardProps) => (
  <PoolCardFrame card={props} timeLabel={resolveEnrolledLabel(props.member.enrolled_at)} />
);
