import { PendingDialog } from '../pending/PendingDialog';
import type { CustomerProspectFilterModalProps } from './props';

export const CustomerProspectFilterModal = ({ visible, onClose }: CustomerProspectFilterModalProps) => (
  <PendingDialog title="筛选数据" visible={visible} onClose={onClose} />
);
