import { useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { addProspectSeaGroupMembers } from '@/prospects/data/calls/sea-groups';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import { PickerFrame } from '@/prospects/pool/PickerFrame';
import { useMemberIds } from '@/prospects/pool/use-member-ids';
import { usePickerQuery } from '@/prospects/pool/use-picker-query';
import { triggerProspectGroupCountsChanged } from '@/prospects/rules/group-counts';
import { mergeSeaGroupIntoCompanies } from '@/prospects/rules/memberships';
import { filterCompaniesByUserId } from '@/prospects/rules/scope';
import { useCustomerContext, useCustomerStore } from '@/prospects/store/store';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { formatAddedMessage, formatSeaGroupTitle } from './added-message';
import { loadAllSeaGroupCompanyIds } from './group-company-ids';
import { OutreachSeaGroupChipSelector } from './OutreachSeaGroupChipSelector';

const PICKER_EMPTY_TEXT = '没有可加入的潜客（已在当前公海分组中的潜客不会显示）';

interface OutreachSeaGroupAddProspectsModalProps {
  visible: boolean;
  seaGroups: readonly ProspectSeaGroup[];
  initialSeaGroupId: number | null;
  onClose: () => void;
  onAdded?: () => Promise<void>;
}

/** Adds some of the user's companies to a group. */
export const OutreachSeaGroupAddProspectsModal = ({
  visible,
  ...props
}: OutreachSeaGroupAddProspectsModalProps) =>
  visible ? <AddDialog key={props.initialSeaGroupId} {...props} /> : null;

function AddDialog(props: Omit<OutreachSeaGroupAddProspectsModalProps, 'visible'>) {
  const { seaGroups, initialSeaGroupId, onClose, onAdded } = props;
  const store = useCustomerStore();
  const userId = useAuthContext(({ authData }) => authData?.userId ?? null);
  const [groupId, setGroupId] = useState(initialSeaGroupId);
  const [isAdding, setAdding] = useState(false);
  const group = seaGroups.find(({ id }) => id === groupId);
  const members = useMemberIds({
    kind: 'sea-group-company-ids',
    id: group?.id,
    read: loadAllSeaGroupCompanyIds,
    failed: '加载公海分组失败',
    warning: '已在分组内的潜客可能重复出现',
  });
  const all = useActiveCompanies();
  const isStoreLoading = useCustomerContext((state) => state.companiesBootstrapping) && !all.length;
  const hasStoreFailed = useCustomerContext((state) => state.companiesFailed) && !all.length;
  const selectedCount = useCustomerContext((state) => state.selectedCompanyIds.length);
  const candidates = useMemo(
    () => filterCompaniesByUserId(all, userId).filter(({ id }) => !members.ids.has(id)),
    [all, userId, members.ids],
  );
  const query = usePickerQuery(candidates);
  const isLoading = isStoreLoading || members.isLoading;

  const add = async () => {
    if (!group) return;
    const { selectedCompanyIds: ids, changeLists } = store.getState();
    if (!ids.length) return showGlobalToast('请选择要加入的潜客', 'error');
    setAdding(true);
    const response = await addProspectSeaGroupMembers(group.id, ids);
    setAdding(false);
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '添加到公海分组失败' });
    changeLists((companies) => mergeSeaGroupIntoCompanies(companies, ids, group));
    triggerProspectGroupCountsChanged();
    showGlobalToast(...formatAddedMessage(group.name, response.data));
    onClose();
    await onAdded?.();
  };

  const notReadyContent = !group ? (
    <EmptyNotice text="请选择目标公海分组" />
  ) : isLoading ? (
    <LoadingComponent isModal={false} displayText="加载潜客..." />
  ) : hasStoreFailed ? (
    <LoadFailure
      fills
      text="潜客加载失败"
      onRetry={() => store.getState().refreshCompanies(undefined, { reset: true })}
    />
  ) : undefined;
  const count = selectedCount > 0 ? `（${selectedCount}）` : '';
  return (
    <PickerFrame
      title={`添加到${group ? formatSeaGroupTitle(group.name) : '公海'}`}
      target={
        <OutreachSeaGroupChipSelector
          groups={seaGroups}
          selectedIds={group ? [group.id] : []}
          disabled={isAdding}
          onSelect={(id) => {
            if (id === groupId) return;
            store.getState().clearSelectedCompanies();
            setGroupId(id);
          }}
        />
      }
      notes={[`可加入 ${query.companies.length} 家 · 已在「${group?.name ?? '目标公海分组'}」中的潜客不显示`]}
      placeholder={notReadyContent}
      list={{
        ...query,
        externalList: true,
        emptyText: PICKER_EMPTY_TEXT,
        listFilterKey: `${groupId}|${query.listFilterKey}`,
      }}
      confirmText={isAdding ? '加入中...' : `确认加入${count}`}
      canConfirm={!!group && !isLoading && selectedCount > 0}
      isBusy={isAdding}
      onConfirm={() => void add()}
      onClose={onClose}
    />
  );
}
