import { toUserMessage } from '@/core/errors';
import { NameDialog } from '@/design/controls/modal';
import { createProspectTag } from '../../data/calls/tags';
import type { ProspectTag } from '../../data/tag';
import { nextSortOrder } from '../../rules/next-sort-order';
import { partitionTags } from '../../rules/tags';
import { upsertTag } from '../../store/change-tags';
import { useCustomerStore } from '../../store/store';

interface CreateTagDialogProps {
  /** The new tag is placed after these. */
  scopedTags: readonly ProspectTag[];
  /** Called after the tag was added to the store. */
  onCreated?: (tag: ProspectTag) => void;
  onClose: () => void;
}

export function CreateTagDialog({ scopedTags, onCreated, onClose }: CreateTagDialogProps) {
  const store = useCustomerStore();
  return (
    <NameDialog
      title="添加新标签"
      placeholder="标签名称"
      confirmText="创建"
      onClose={onClose}
      onSubmit={async (name) => {
        const sort_order = nextSortOrder(partitionTags(scopedTags).customTags);
        const response = await createProspectTag({ name, sort_order });
        if (response.error !== undefined) {
          console.error('createProspectTag failed:', response.error);
          return toUserMessage(response, { fallback: '标签没有创建' }).message;
        }
        await upsertTag(store, response.data);
        onCreated?.(response.data);
        return true;
      }}
    />
  );
}
