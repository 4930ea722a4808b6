import { toUserMessage } from '@/core/errors';
import { NameDialog } from '@/design/controls/modal';
import { updateProspectTag } from '../../data/calls/tags';
import type { ProspectTag } from '../../data/tag';
import { upsertTag } from '../../store/change-tags';
import { useCustomerStore } from '../../store/store';
import { updateLabel } from './update-label';

export function RenameTagDialog({ tag, onClose }: { tag: ProspectTag; onClose: () => void }) {
  const store = useCustomerStore();
  return (
    <NameDialog
      title="编辑标签"
      placeholder="标签名称"
      confirmText="保存"
      initialName={tag.name}
      onClose={onClose}
      onSubmit={async (name) => {
        const response = await updateProspectTag(tag.id, { name, sort_order: tag.sort_order ?? 0 });
        if (response.error !== undefined) {
          console.error('updateProspectTag failed:', response.error);
          return toUserMessage(response, { fallback: '标签没有保存' }).message;
        }
        const { name: newName, sort_order, color } = response.data;
        await upsertTag(store, response.data);
        const change = { name: newName, sort_order, color };
        store.getState().changeLists((list) => updateLabel(list, { field: 'tags', id: tag.id, change }));
        return true;
      }}
    />
  );
}
