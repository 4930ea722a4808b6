import type { BatchCompanyAddToGroupModalProps } from '../props';
import { BatchJoinPool } from './BatchJoinPool';
import { BatchJoinSeaGroup } from './BatchJoinSeaGroup';

/** Adds several companies to a group or an assistant's pool. */
export const BatchCompanyAddToGroupModal = ({ kind, ...props }: BatchCompanyAddToGroupModalProps) =>
  kind === 'sea' ? <BatchJoinSeaGroup {...props} /> : <BatchJoinPool {...props} />;
