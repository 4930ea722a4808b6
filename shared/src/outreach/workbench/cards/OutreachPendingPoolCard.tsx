import { resolveEnrolledLabel } from '../model/clock';
import { OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import type { PoolCardProps } from './props';

/** A company of which there is nothing to tell yet. */
export const OutreachPendingPoolCard = (props: PoolCardProps) => (
  <OutreachPoolCardChrome card={props} timeLabel={resolveEnrolledLabel(props.member.enrolled_at)} />
);
