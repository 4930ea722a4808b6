import { useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { GeneralModal } from '@/design/controls/modal';
import { grouped } from '@/platform/grouped';
import { deleteProspectTag } from '../data/calls/tags';
import type { ProspectTag } from '../data/tag';
import { dropTag } from '../store/change-tags';
import { useCustomerContext, useCustomerStore } from '../store/store';
import { changeEverywhere } from './change-memberships';
import styles from './dialogs.module.css';

/** Tags are given by hand, over months: how many customers lose one is known before. */
function useLoss({ id }: ProspectTag): string {
  const isComplete = useCustomerContext((state) => state.companiesComplete);
  const count = useCustomerContext(
    ({ companies }) => companies.filter(({ tags }) => tags?.some((tag) => tag.id === id)).length,
  );
  return count
    ? `\n带有它的${isComplete ? ` ${grouped(count)} 条` : ''}潜客会一起失去这个标签，无法恢复。`
    : '';
}

export function DeleteTagDialog({ tag, onClose }: { tag: ProspectTag; onClose: () => void }) {
  const store = useCustomerStore();
  const loss = useLoss(tag);
  const [isBusy, setBusy] = useState(false);
  const [failure, setFailure] = useState('');
  const remove = async () => {
    setBusy(true);
    setFailure('');
    const answer = await deleteProspectTag(tag.id);
    if (answer.error === undefined) {
      await dropTag(store, tag);
      changeEverywhere(store, { field: 'tags', id: tag.id, change: null });
      return onClose();
    }
    console.error('deleteProspectTag failed:', answer.error);
    setFailure(toUserMessage(answer, { fallback: '标签没有删除' }).message);
    setBusy(false);
  };
  return (
    <GeneralModal
      visible
      type="confirm"
      title="删除标签"
      description={
        <>
          {`确定删除标签「${tag.name}」？${loss}`}
          {failure ? (
            <span className={styles.failure} role="alert">
              {failure}
            </span>
          ) : null}
        </>
      }
      confirmText="删除"
      confirmButtonColor="var(--c-red-dark)"
      confirmDisabled={isBusy}
      onConfirm={remove}
      onClose={() => (isBusy ? undefined : onClose())}
    />
  );
}
