import { PendingDialog } from '../pending/PendingDialog';
import type { CustomerTagManageModalProps } from './props';

export const CustomerTagManageModal = ({ visible, onClose }: CustomerTagManageModalProps) => (
  <PendingDialog title="管理标签" visible={visible} onClose={onClose} />
);
