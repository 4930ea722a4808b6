import { useCallback, useState } from 'react';
import { applyProspectAdvancedFilter } from '../../filter/apply';
import { EMPTY_PROSPECT_ADVANCED_FILTER, isProspectAdvancedFilterActive } from '../../filter/model';
import type { FilterSources } from '../../filter/props';
import type { ProspectCompany } from '../../data/company';
import { CustomerProspectFilterModal } from '../../shared-parts';
import { companiesById } from '../../store/by-id';
import { useCustomerContext, useCustomerStore } from '../../store/store';
import { FilterChips } from './FilterChips';
import type { ListLayout } from '../layout';
import styles from '../list.module.css';
import { ListToolbar } from './ListToolbar';
import type { CompanyCardListProps } from '../props';
import { selectable, selectionLimit, tickAll } from '../selection/selection-rules';
import { PhoneSelectionBar, SelectionSummary } from '../selection/SelectionBars';
import { toolbarEntries } from './toolbar';
import type { useBatch } from '../selection/use-batch';
import type { SelectionMode } from '../selection/use-selection-mode';

interface ListHeadProps {
  list: CompanyCardListProps;
  layout: ListLayout;
  width: number;
  isNarrowed: boolean;
  /** Without related ones that are set apart. */
  main: readonly ProspectCompany[];
  /** Those of the page on show. */
  shown: readonly ProspectCompany[];
  mode: SelectionMode;
  batch: ReturnType<typeof useBatch>;
}

/** All that stands above the companies: title, toolbar, filter and what says how many are ticked. */
export function ListHead({ list, layout, width, isNarrowed, main, shown, mode, batch }: ListHeadProps) {
  const { inChatCard = false, pickerMode = false, trashMode = false, readOnly = false } = list;
  const { searchQuery = '', advancedFilter: filter = EMPTY_PROSPECT_ADVANCED_FILTER } = list;
  const { onAdvancedFilterChange, filterOptionCompanies, availableTags, seaGroups } = list;
  const { isPhone, isDense } = layout;
  const [isFilterOpen, setIsFilterOpen] = useState(false);
  const sources: FilterSources = {
    ...(filterOptionCompanies && { filterOptionCompanies }),
    ...(availableTags && { availableTags }),
    ...(seaGroups && { seaGroups }),
  };
  const entries = toolbarEntries({
    inChatCard,
    pickerMode,
    trashMode,
    readOnly,
    isLocked: mode.isLocked,
    isSelecting: mode.isOn,
    isPhone,
    mayExport: batch.isExportAllowed,
    hasCompanies: list.companies.length > 0,
    isNarrowed,
    canSearch: list.onSearchQueryChange !== undefined,
    canFilter: onAdvancedFilterChange !== undefined,
    canImport: list.onOpenImport !== undefined,
    canOpenTrash: list.onOpenTrash !== undefined,
    canCloseTrash: list.onCloseTrash !== undefined,
  });
  const hasTitle = !isPhone && !inChatCard && !pickerMode && !list.hidePageTitle;
  const select = () => mode.request(true);
  const hasChips = entries.showsChips && onAdvancedFilterChange !== undefined;
  // Also while a search finds nothing: what is ticked is confirmed with whatever comes next.
  const hasTicks = useCustomerContext(({ selectedCompanyIds: ids }) => ids.length > 0);
  const isChoosing = mode.isOn && !readOnly;
  const hasChoice = list.companies.length > 0 || hasTicks;
  const hasSummary = isChoosing && !isPhone && (hasChoice || !mode.isLocked);
  return (
    <header className={styles.head}>
      {hasTitle ? <h1 data-trash={trashMode || undefined}>{trashMode ? '回收站' : '潜客管理'}</h1> : null}
      {hasTitle || list.hidePageTitle ? list.filterHeaderSlot : null}
      {isChoosing && isPhone && hasChoice ? (
        <Selection {...{ list, mode, batch, isPhone }} companies={main} />
      ) : null}
      {entries.showsLine ? (
        <ListToolbar
          entries={entries}
          layout={layout}
          inChatCard={inChatCard}
          width={width}
          searchQuery={searchQuery}
          onSearchQueryChange={list.onSearchQueryChange}
          isFilterActive={isProspectAdvancedFilterActive(filter)}
          countFiltered={() => applyProspectAdvancedFilter(filterOptionCompanies ?? [], filter).length}
          onOpenFilter={() => setIsFilterOpen(true)}
          onSelect={select}
          onExport={() => batch.run('export')}
          onOpenImport={list.onOpenImport}
          onOpenTrash={list.onOpenTrash}
          onCloseTrash={list.onCloseTrash}
        />
      ) : null}
      {hasChips || hasSummary ? (
        <div className={styles.lines}>
          {hasChips ? (
            <FilterChips
              filter={filter}
              onChange={onAdvancedFilterChange}
              sources={sources}
              isDense={isDense}
              onOpenDialog={() => setIsFilterOpen(true)}
              leading={list.listQueryTrailingSlot}
            />
          ) : null}
          {hasSummary ? <Selection {...{ list, mode, batch, isPhone }} companies={shown} /> : null}
        </div>
      ) : null}
      {isFilterOpen && onAdvancedFilterChange ? (
        <CustomerProspectFilterModal
          {...sources}
          visible
          onClose={() => setIsFilterOpen(false)}
          initialCriteria={filter}
          onApply={onAdvancedFilterChange}
        />
      ) : null}
    </header>
  );
}

interface SelectionProps extends Pick<ListHeadProps, 'list' | 'mode' | 'batch'> {
  isPhone: boolean;
  /** Those that "all" means, unless they may not be chosen. */
  companies: readonly ProspectCompany[];
}

function Selection({ list, mode, batch, isPhone, companies }: SelectionProps) {
  const { selectionBlockReason, maxSelection, trashMode = false } = list;
  const store = useCustomerStore();
  const candidates = useCallback(
    () => selectable(companies, selectionBlockReason, trashMode),
    [companies, selectionBlockReason, trashMode],
  );
  const tick = () => {
    const limit = selectionLimit(maxSelection);
    const { selectedCompanyIds, setSelectedCompanyIds } = store.getState();
    const { ids, isOverLimit } = tickAll(candidates(), selectedCompanyIds, limit);
    setSelectedCompanyIds(ids);
    if (isOverLimit && limit !== null) list.onSelectionLimitExceeded?.(limit);
  };
  const unlisted = useCustomerContext(({ selectedCompanyIds: ids }) =>
    ids.length ? ids.filter((id) => !companiesById(list.companies).has(id)).length : 0,
  );
  const all = { candidates, unlisted, onTickAll: tick };
  return isPhone ? (
    <PhoneSelectionBar
      {...all}
      label="全选"
      actions={batch.actions}
      running={batch.running}
      onRun={batch.run}
    />
  ) : (
    <SelectionSummary
      {...all}
      label="全选当前页"
      isLocked={mode.isLocked}
      onClear={() => store.getState().clearSelectedCompanies()}
      onLeave={() => mode.request(false)}
    />
  );
}
