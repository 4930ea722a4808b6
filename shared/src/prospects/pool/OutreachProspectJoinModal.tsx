import { PendingDialog } from '../pending/PendingDialog';
import type { OutreachProspectJoinModalProps } from './props';

export const OutreachProspectJoinModal = ({ visible, onClose }: OutreachProspectJoinModalProps) => (
  <PendingDialog title="加入触达池" visible={visible} onClose={onClose} />
);
