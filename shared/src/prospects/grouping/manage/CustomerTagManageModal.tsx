import { FormDialog } from '@/design/controls/modal';
import { TagManagePanel } from './TagManagePanel';

/** Creates tags; edits and deletes tags and saved filters. */
export const CustomerTagManageModal = ({ onClose }: { onClose: () => void }) => (
  <FormDialog visible onClose={onClose} title="管理标签/分组" width={520}>
    <TagManagePanel />
  </FormDialog>
);
