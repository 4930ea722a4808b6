import { useEffect, useEffectEvent, useRef } from 'react';
import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import { useCustomerStore } from '../store/store';
import { PickerFrame } from './PickerFrame';
import type { OutreachProspectJoinModalProps } from './props';
import { mayJoin, usePoolPick } from './use-pool-pick';

/** Picks companies for an assistant's pool; all that may join are ticked at first. They are started at once. */
export const OutreachProspectJoinModal = ({ visible, ...props }: OutreachProspectJoinModalProps) =>
  visible ? <JoinDialog {...props} /> : null;

function JoinDialog(props: Omit<OutreachProspectJoinModalProps, 'visible'>) {
  const { agentId, companies, loading = false, hint, onClose, onJoined } = props;
  const store = useCustomerStore();
  const pick = usePoolPick(companies, agentId);
  const isReady = !loading && !pick.isLoading;

  // Once: the pool, or the companies, may be read again after the user has made a choice.
  const wereTicked = useRef(false);
  const tickAll = useEffectEvent(() => {
    const ids = pick.list.companies.filter(mayJoin).map(({ id }) => id);
    if (wereTicked.current || !ids.length) return;
    wereTicked.current = true;
    store.getState().setSelectedCompanyIds(ids);
  });
  useEffect(() => {
    if (isReady) tickAll();
  }, [isReady]);

  const join = async () => {
    const result = await pick.join();
    if (!result?.ok) return;
    onJoined?.(result.startedCompanyIds);
    onClose();
  };
  const instead = !isReady ? (
    <LoadingComponent isModal={false} displayText="请稍候…" />
  ) : pick.pickable.length ? undefined : (
    <EmptyNotice text={pick.hiddenCount > 0 ? '这些潜客都已经在触达池里了' : '没有可加入的潜客'} />
  );
  return (
    <PickerFrame
      title="加入触达池"
      hint={hint}
      notes={pick.notes}
      instead={instead}
      list={{ ...pick.list, externalList: true, preserveSelectionOnUnmount: true }}
      confirmText={pick.confirmText(isReady)}
      canConfirm={isReady && pick.selectedCount > 0}
      isBusy={pick.isJoining}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
