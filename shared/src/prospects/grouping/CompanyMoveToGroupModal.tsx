import { PendingDialog } from '../pending/PendingDialog';
import type { CompanyMoveToGroupModalProps } from './props';

export const CompanyMoveToGroupModal = ({ visible, onClose }: CompanyMoveToGroupModalProps) => (
  <PendingDialog title="移动到" visible={visible} onClose={onClose} />
);
