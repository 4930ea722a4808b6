import { useEffect, useEffectEvent, useRef } from 'react';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { useCustomerStore } from '../store/store';
import { PickerFrame } from './PickerFrame';
import type { OutreachProspectJoinModalProps } from './props';
import { canJoin, usePoolPick } from './use-pool-pick';

/**
 * Selects companies for an assistant's pool and starts outreach to them. All that can join are selected initially.
 */
export function OutreachProspectJoinModal(props: OutreachProspectJoinModalProps) {
  const { agentId, companies, loading, hint, onRetry, onClose, onJoined } = props;
  const store = useCustomerStore();
  const pick = usePoolPick(companies, agentId);
  const isReady = !loading && !pick.isLoading && !onRetry;

  // Only once: pool or companies may be loaded again after the user changed the selection.
  const isInitialized = useRef(false);
  const selectAll = useEffectEvent(() => {
    const ids = pick.list.companies.filter(canJoin).map(({ id }) => id);
    if (isInitialized.current || !ids.length) return;
    isInitialized.current = true;
    store.getState().setSelectedCompanyIds(ids);
  });
  useEffect(() => {
    if (isReady) selectAll();
  }, [isReady]);

  const join = async () => {
    const result = await pick.join();
    if (!result?.isAnyStarted) return;
    onJoined?.(result.startedCompanyIds);
    onClose();
  };
  const placeholder = onRetry ? (
    <LoadFailure fills text="潜客加载失败" onRetry={onRetry} />
  ) : !isReady ? (
    <LoadingComponent isModal={false} displayText="请稍候…" />
  ) : pick.pickable.length ? undefined : (
    <EmptyNotice text={pick.hiddenCount > 0 ? '这些潜客都已经在触达池里了' : '没有可加入的潜客'} />
  );
  return (
    <PickerFrame
      title="加入触达池"
      hint={hint}
      notes={pick.notes}
      placeholder={placeholder}
      list={{ ...pick.list, externalList: true, preserveSelectionOnUnmount: true }}
      confirmText={pick.confirmText({ showsCount: isReady })}
      canConfirm={isReady && pick.selectedCount > 0}
      isBusy={pick.isJoining}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
