import { resolveEnrolledLabel } from '../model/clock';
import { OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import type { PoolCardProps } from './props';

/** A company without a plan or proposal. */
export const OutreachPendingPoolCard = (props: PoolCardProps) => (
  <OutreachPoolCardChrome card={props} timeLabel={resolveEnrolledLabel(props.member.enrolled_at)} />
);
