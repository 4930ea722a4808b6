import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { loadedData, type Reading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { formatCount } from '@/platform/format-count';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import { applyProspectAdvancedFilter } from '@/prospects/filter/apply';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '@/prospects/filter/model';
import { useAllTags } from '@/prospects/grouping/use-all-tags';
import { PickerFrame } from '@/prospects/pool/PickerFrame';
import { useScopedProspectTags } from '@/prospects/rules/use-scoped-tags';
import { useCustomerContext, useCustomerStore } from '@/prospects/store/store';
import { toggleItem } from '@/platform/toggle-item';
import { ChoiceChips } from '../../config/parts/ChoiceChips';
import { OutreachSeaGroupChipSelector } from '../../config/sections/prospects/OutreachSeaGroupChipSelector';
import { toValidIds } from '../../enrolment/valid-ids';
import styles from './quick-start.module.css';
import { useScopeCompanies, type ScopeCompanies } from './use-scope-companies';

const PICKER_EMPTY_TEXT = '当前范围内没有可选新潜客（已在其他助手池内的潜客不会显示）';
const ALL = [{ value: 'all', label: '全部潜客' }];

interface OutreachQuickStartScopeModalProps {
  seaGroups: Reading<ProspectSeaGroup[]>;
  initialSeaGroupIds: readonly number[];
  initialCompanyIds: readonly number[];
  onClose: () => void;
  onConfirm: (scope: { seaGroupIds: number[]; companyBasicIds: number[] }) => void;
  onManageSeaGroups: () => void;
}

interface ScopeSummary {
  selectedCount: number;
  groupCount: number;
  listedCount: number;
  /** The list shows only some of the companies that could be selected. */
  isNarrowed: boolean;
}
/** Explains which companies will be analysed. */
function formatHint({ selectedCount, groupCount, listedCount, isNarrowed }: ScopeSummary): string {
  const listed = `${formatCount(listedCount)} 家`;
  if (selectedCount)
    return `已勾选 ${selectedCount} 家潜客，将优先用于配置分析与首批入池（当前列表 ${listed}）`;
  if (groupCount) return `可直接勾选目标潜客，或不勾选直接按所选公海范围分析（当前列表 ${listed}）`;
  return `可直接勾选目标潜客（支持搜索与筛选），或不勾选直接按全部潜客分析（${isNarrowed ? '当前列表' : '共'} ${listed}）`;
}

/** Explains why the list is empty, if that has a special reason. */
function emptyContentOf({ retryGroups, searchFailure, searchAgain, isSearching }: ScopeCompanies) {
  if (retryGroups) return <LoadFailure fills text="公海分组潜客加载失败" onRetry={retryGroups} />;
  if (searchFailure) return <LoadFailure fills text="搜索潜客失败" onRetry={searchAgain} />;
  return isSearching ? <LoadingComponent isModal={false} displayText="正在搜索潜客..." /> : undefined;
}

/** Selects the companies for a new assistant: groups, individual companies, or all. */
export function OutreachQuickStartScopeModal(props: OutreachQuickStartScopeModalProps) {
  const { seaGroups, initialSeaGroupIds, initialCompanyIds, onConfirm } = props;
  const store = useCustomerStore();
  const [seaGroupIds, setSeaGroupIds] = useState<number[]>([...initialSeaGroupIds]);
  const [searchQuery, setSearchQuery] = useState('');
  const [filter, setFilter] = useState(EMPTY_PROSPECT_ADVANCED_FILTER);
  const scope = useScopeCompanies(seaGroupIds, searchQuery);
  const { matches, pickable } = scope;
  const availableTags = useScopedProspectTags(useAllTags());
  const selectedCount = useCustomerContext((state) => state.selectedCompanyIds.length);
  const isFirstLoad = useCustomerContext((state) => state.companiesBootstrapping);
  const hasLoadFailed = useCustomerContext((state) => state.companiesFailed);
  const filteredCompanies = useMemo(() => applyProspectAdvancedFilter(pickable, filter), [pickable, filter]);

  useEffect(() => {
    const { companies, companiesBootstrapping, refreshCompanies, setSelectedCompanyIds } = store.getState();
    setSelectedCompanyIds(toValidIds(initialCompanyIds));
    if (!companies.length && !companiesBootstrapping) void refreshCompanies(undefined, { reset: true });
    // The initial selection is only read on mount.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [store]);

  const isListLoading = scope.areGroupsLoading || (isFirstLoad && !matches.length);
  let placeholder: ReactNode;
  if (isListLoading) placeholder = <LoadingComponent isModal={false} displayText="加载潜客列表..." />;
  // A search reads the companies from the service.
  else if (hasLoadFailed && !matches.length && !searchQuery.trim())
    placeholder = (
      <LoadFailure
        fills
        text="潜客加载失败"
        onRetry={() => store.getState().refreshCompanies(undefined, { reset: true })}
      />
    );
  const hint = formatHint({
    selectedCount,
    groupCount: seaGroupIds.length,
    listedCount: filteredCompanies.length,
    isNarrowed: filteredCompanies.length < pickable.length || searchQuery.trim() !== '',
  });
  const defaultConfirmText = seaGroupIds.length ? `按所选公海（${seaGroupIds.length} 组）` : '使用全部潜客';
  const confirm = () => {
    // Selected companies may have joined another assistant's pool since.
    const assignedIds = new Set(matches.filter(({ outreach_agent }) => outreach_agent).map(({ id }) => id));
    const { selectedCompanyIds } = store.getState();
    const unassignedIds = selectedCompanyIds.filter((id) => !assignedIds.has(id));
    // If none is left, the selection is kept, since an empty one would mean all companies.
    const companyBasicIds = unassignedIds.length ? unassignedIds : [...selectedCompanyIds];
    onConfirm({ seaGroupIds, companyBasicIds });
  };
  return (
    <PickerFrame
      title="选择目标潜客"
      target={
        <div className={styles.scope}>
          <ChoiceChips
            tall
            label="全部潜客"
            choices={ALL}
            chosen={seaGroupIds.length ? [] : ['all']}
            onPress={() => setSeaGroupIds([])}
          />
          {seaGroups.failure ? <LoadFailure text="公海分组加载失败" onRetry={seaGroups.retry} /> : null}
          <OutreachSeaGroupChipSelector
            groups={loadedData(seaGroups) ?? []}
            selectedIds={seaGroupIds}
            onSelect={(id) => setSeaGroupIds(toggleItem(seaGroupIds, id))}
          />
          <div>
            {selectedCount ? (
              <Button size="small" tone="quiet" onClick={() => store.getState().clearSelectedCompanies()}>
                清空已选 ({selectedCount})
              </Button>
            ) : null}
            <Button size="small" tone="quiet" data-flush-right onClick={props.onManageSeaGroups}>
              管理公海分组
            </Button>
          </div>
        </div>
      }
      notes={[hint, scope.warning]}
      placeholder={placeholder}
      list={{
        companies: filteredCompanies,
        filterOptionCompanies: pickable,
        availableTags,
        searchQuery,
        onSearchQueryChange: setSearchQuery,
        advancedFilter: filter,
        onAdvancedFilterChange: setFilter,
        listFilterKey: `${seaGroupIds.join()}|${searchQuery}|${JSON.stringify(filter)}`,
        preserveSelectionOnUnmount: true,
        externalList: true,
        emptyText: PICKER_EMPTY_TEXT,
        emptyContent: emptyContentOf(scope),
      }}
      confirmText={selectedCount ? `确认选择（${selectedCount} 家）` : defaultConfirmText}
      canConfirm={!isListLoading}
      isBusy={false}
      onConfirm={confirm}
      onClose={props.onClose}
    />
  );
}
