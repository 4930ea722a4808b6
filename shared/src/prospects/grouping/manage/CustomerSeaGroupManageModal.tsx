import { FormDialog } from '@/design/controls/modal';
import type { CustomerSeaGroupManageModalProps } from '../props';
import { CustomerSeaGroupManagePanel } from './CustomerSeaGroupManagePanel';

export const CustomerSeaGroupManageModal = ({ onClose, ...panel }: CustomerSeaGroupManageModalProps) => (
  <FormDialog visible onClose={onClose} title="管理公海分组" width={520}>
    <CustomerSeaGroupManagePanel {...panel} />
  </FormDialog>
);
