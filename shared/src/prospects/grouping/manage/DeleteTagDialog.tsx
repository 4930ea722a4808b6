import { useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { ConfirmDialog } from '@/design/controls/modal';
import { deleteProspectTag } from '../../data/calls/tags';
import type { ProspectTag } from '../../data/tag';
import { removeTag } from '../../store/change-tags';
import { useCustomerStore } from '../../store/store';
import { updateLabel } from './update-label';
import styles from '../dialogs.module.css';

export function DeleteTagDialog({ tag, onClose }: { tag: ProspectTag; onClose: () => void }) {
  const store = useCustomerStore();
  const [failure, setFailure] = useState('');
  const remove = async () => {
    setFailure('');
    const response = await deleteProspectTag(tag.id);
    if (response.error === undefined) {
      await removeTag(store, tag);
      store.getState().changeLists((list) => updateLabel(list, { field: 'tags', id: tag.id, change: null }));
      return onClose();
    }
    console.error('deleteProspectTag failed:', response.error);
    setFailure(toUserMessage(response, { fallback: '标签没有删除' }).message);
  };
  return (
    <ConfirmDialog
      title="删除标签"
      description={
        <>
          {`确定删除标签「${tag.name}」？`}
          {failure ? (
            <span className={styles.failure} role="alert">
              {failure}
            </span>
          ) : null}
        </>
      }
      confirmText="删除"
      isDanger
      onConfirm={remove}
      onClose={onClose}
    />
  );
}
