import { useCallback, useEffect, useState, type ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { EMPTY_PROSPECT_ADVANCED_FILTER, isProspectAdvancedFilterActive } from '@/prospects/filter/model';
import { PickerFrame } from '@/prospects/pool/PickerFrame';
import { usePoolPick } from '@/prospects/pool/use-pool-pick';
import { useCustomerContext, useCustomerStore } from '@/prospects/store/store';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './pickers.module.css';
import type { OutreachPoolAddProspectsModalProps } from './props';

/** Loads the complete list of prospects if the store does not have it. */
function useCompleteList() {
  const store = useCustomerStore();
  const [isReloading, setReloading] = useState(false);
  const reload = useCallback(async () => {
    const { companies, refreshCompanies } = store.getState();
    setReloading(true);
    await refreshCompanies(undefined, { reset: !companies.length });
    setReloading(false);
  }, [store]);
  useEffect(() => {
    const { companies, companiesComplete, companiesBootstrapping, companiesLoadingMore } = store.getState();
    if (companiesBootstrapping || companiesLoadingMore || (companies.length && companiesComplete)) return;
    void reload();
  }, [store, reload]);
  return { isReloading, reload };
}

/** Adds companies of an assistant's owner to its pool and starts their outreach. */
export function OutreachPoolAddProspectsModal(props: OutreachPoolAddProspectsModalProps) {
  const { agentId, onClose, onEnrolled } = props;
  const companies = useActiveCompanies();
  const isListLoading = useCustomerContext(
    (state) => state.companiesBootstrapping || state.companiesLoadingMore,
  );
  const hasFailed = useCustomerContext((state) => state.companiesFailed);
  const { isReloading, reload } = useCompleteList();
  const pick = usePoolPick(companies, agentId > 0 ? agentId : null);
  const { searchQuery = '', advancedFilter = EMPTY_PROSPECT_ADVANCED_FILTER } = pick.list;
  const isFiltered = searchQuery.trim() !== '' || isProspectAdvancedFilterActive(advancedFilter);
  const isLoading = pick.isLoading || isReloading || (isListLoading && !pick.pickable.length);

  const confirm = async () => {
    const result = await pick.join();
    if (result?.isAnyStarted) onClose();
    if (result?.hasChangedPool) await onEnrolled();
  };
  const findCustomers = () => {
    onClose();
    navigation.navigate(NAVIGATION_ROUTES.AGENT);
  };

  let placeholder: ReactNode;
  if (isLoading) placeholder = <LoadingComponent isModal={false} displayText="加载潜客..." />;
  else if (hasFailed && !companies.length)
    placeholder = <LoadFailure fills text="潜客加载失败" onRetry={reload} />;
  else if (!pick.pickable.length && !isFiltered && !pick.hiddenCount)
    placeholder = (
      <EmptyNotice text="还没有可加入的潜客">
        <p className={styles.guide}>先到「客群」找一批客户，结果会自动同步到潜客管理，再回来加入触达池。</p>
        <Button tone="primary" onClick={findCustomers}>
          去客群找客户
        </Button>
      </EmptyNotice>
    );
  return (
    <PickerFrame
      title="添加到触达池"
      notes={pick.notes}
      placeholder={placeholder}
      list={{
        ...pick.list,
        preserveSelectionOnUnmount: true,
        emptyText: '没有可加入的潜客（已加入触达池的潜客不会显示）',
      }}
      confirmText={pick.confirmText({ showsCount: !isLoading })}
      canConfirm={!isLoading && pick.selectedCount > 0}
      isBusy={pick.isJoining}
      onConfirm={() => void confirm()}
      onClose={onClose}
    />
  );
}
