import { NameDialog } from '@/design/controls/modal';
import { useCustomerStore } from '../store/store';
import type { ProspectAdvancedFilter } from './model';
import { createQuickFilter } from './save-quick-filter';
import { unsavableConditionsNote } from './savable-conditions';

interface SaveQuickFilterTagModalProps {
  defaultName: string;
  filter: ProspectAdvancedFilter;
  /** Called after saving, also if the dialog was closed meanwhile. */
  onSaved: () => void;
  onClose: () => void;
}

/** Asks for a name and saves the filter. */
export function SaveQuickFilterTagModal({
  defaultName,
  filter,
  onSaved,
  onClose,
}: SaveQuickFilterTagModalProps) {
  const store = useCustomerStore();
  return (
    <NameDialog
      title="命名快捷筛选标签"
      titleCenter
      width={400}
      description={unsavableConditionsNote(filter)}
      placeholder="输入标签名称"
      confirmText="保存"
      initialName={defaultName}
      canCloseWhileSaving
      onClose={onClose}
      onSubmit={async (name) => {
        const isSaved = await createQuickFilter({ name, filter }, store);
        if (isSaved) onSaved();
        return isSaved;
      }}
    />
  );
}
