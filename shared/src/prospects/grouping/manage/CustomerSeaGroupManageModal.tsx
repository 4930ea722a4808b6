import { FormDialog } from '@/design/controls/modal';
import { CustomerSeaGroupManagePanel } from './CustomerSeaGroupManagePanel';
import type { CustomerSeaGroupManageModalProps } from '../props';

export const CustomerSeaGroupManageModal = ({
  visible,
  onClose,
  ...panel
}: CustomerSeaGroupManageModalProps) => (
  <FormDialog visible={visible} onClose={onClose} title="管理公海分组" width={520}>
    <CustomerSeaGroupManagePanel {...panel} />
  </FormDialog>
);
