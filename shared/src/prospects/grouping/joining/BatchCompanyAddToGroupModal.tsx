import { BatchJoinPool } from './BatchJoinPool';
import { BatchJoinSeaGroup } from './BatchJoinSeaGroup';
import type { BatchCompanyAddToGroupModalProps } from '../props';

/** Adds several companies to a group or an assistant's pool. */
export const BatchCompanyAddToGroupModal = ({
  visible,
  section,
  ...props
}: BatchCompanyAddToGroupModalProps) => {
  if (!visible) return null;
  return section === 'sea' ? <BatchJoinSeaGroup {...props} /> : <BatchJoinPool {...props} />;
};
