import { PendingDialog } from '../pending/PendingDialog';
import type { ProspectImportModalProps } from './props';

export const ProspectImportModal = ({ visible, onClose }: ProspectImportModalProps) => (
  <PendingDialog title="导入潜客" visible={visible} onClose={onClose} />
);
