import { PendingDialog } from '../pending/PendingDialog';
import type { BatchCompanyTagAddModalProps } from './props';

export const BatchCompanyTagAddModal = ({ visible, onClose }: BatchCompanyTagAddModalProps) => (
  <PendingDialog title="批量标记为" visible={visible} onClose={onClose} />
);
