import { PendingDialog } from '../pending/PendingDialog';
import type { BatchCompanyAddToGroupModalProps } from './props';

export const BatchCompanyAddToGroupModal = ({ visible, onClose }: BatchCompanyAddToGroupModalProps) => (
  <PendingDialog title="批量加入" visible={visible} onClose={onClose} />
);
