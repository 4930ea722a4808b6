import { PendingDialog } from '../pending/PendingDialog';
import type { CompanyTagAssignmentModalProps } from './props';

export const CompanyTagAssignmentModal = ({ visible, onClose }: CompanyTagAssignmentModalProps) => (
  <PendingDialog title="标记为" visible={visible} onClose={onClose} />
);
