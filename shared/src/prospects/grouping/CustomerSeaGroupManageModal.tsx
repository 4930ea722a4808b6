import { PendingDialog } from '../pending/PendingDialog';
import type { CustomerSeaGroupManageModalProps } from './props';

export const CustomerSeaGroupManageModal = ({ visible, onClose }: CustomerSeaGroupManageModalProps) => (
  <PendingDialog title="管理公海分组" visible={visible} onClose={onClose} />
);
