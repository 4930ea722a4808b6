import { NameDialog } from '@/design/controls/modal';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { createProspectSeaGroup, updateProspectSeaGroup } from '../../data/calls/sea-groups';
import type { ProspectSeaGroup } from '../../data/sea-group';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import { useCustomerStore } from '../../store/store';
import { updateLabel } from './update-label';

interface SeaGroupNameDialogProps {
  /** Missing for a new group. */
  group?: ProspectSeaGroup | undefined;
  onSaved: (group: ProspectSeaGroup) => void;
  onClose: () => void;
}

export function SeaGroupNameDialog({ group, onSaved, onClose }: SeaGroupNameDialogProps) {
  const store = useCustomerStore();
  const save = async (name: string) => {
    if (name === group?.name) return true;
    const response = await (group
      ? updateProspectSeaGroup(group.id, { name })
      : createProspectSeaGroup(name));
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: group ? '重命名失败' : '创建失败' });
      return false;
    }
    const { id, name: newName } = response.data;
    const change = { name: newName };
    if (group) store.getState().changeLists((list) => updateLabel(list, { field: 'sea_groups', id, change }));
    onSaved(response.data);
    triggerProspectGroupCountsChanged();
    showGlobalToast(group ? '已更新分组' : '已创建分组', 'success');
    return true;
  };
  return (
    <NameDialog
      title={group ? '重命名分组' : '添加公海分组'}
      placeholder="分组名称"
      confirmText={group ? '保存' : '创建'}
      initialName={group?.name ?? ''}
      onSubmit={save}
      onClose={onClose}
    />
  );
}
