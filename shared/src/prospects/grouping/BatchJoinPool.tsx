import { PendingDialog } from '../pending/PendingDialog';
import type { BatchCompanyAddToGroupModalProps } from './props';

/** Several companies join an assistant's pool. */
export const BatchJoinPool = ({
  onClose,
}: Pick<BatchCompanyAddToGroupModalProps, 'companyIds' | 'onClose' | 'onOutreachPoolSuccess'>) => (
  <PendingDialog title="批量加入触达池" visible onClose={onClose} />
);
