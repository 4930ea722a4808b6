/*
 * Renders everything above the rows: title, toolbar, filter chips, selection controls and the
 * filter dialog. Capabilities and modes are reduced to flags, from which toolbarEntries derives
 * what the toolbar and chips may show. Search and filter values stay with the caller, and the only
 * state held here is whether the dialog is open; both the toolbar and the chips can open it.
 * Selection reads the selected ids from the customer store and changes them there, while the batch
 * actions and the mode come from the list that renders this header.
 */
import { useCallback, useState } from 'react';
import { applyProspectAdvancedFilter } from '../../filter/apply';
import { EMPTY_PROSPECT_ADVANCED_FILTER, isProspectAdvancedFilterActive } from '../../filter/model';
import type { FilterSources } from '../../filter/props';
import type { ProspectCompany } from '../../data/company';
import { CustomerProspectFilterModal } from '../../shared-parts';
import { companiesById } from '../../store/company-lists';
import { useCustomerContext, useCustomerStore } from '../../store/store';
import { FilterChips } from './FilterChips';
import type { ListLayout } from '../layout';
import styles from '../list.module.css';
import { ListToolbar } from './ListToolbar';
import type { CompanyCardListProps } from '../props';
import { selectable, selectionLimit } from '../selection/selection-rules';
import { PhoneSelectionBar, SelectionSummary } from '../selection/SelectionBars';
import { toolbarEntries } from './toolbar';
import type { useBatchActions } from '../selection/use-batch-actions';
import type { SelectionMode } from '../selection/use-selection-mode';

interface ListHeadProps {
  list: CompanyCardListProps;
  layout: ListLayout;
  width: number;
  isFiltered: boolean;
  /** All companies without the separate related ones. */
  main: readonly ProspectCompany[];
  /** The companies of the current page. */
  shown: readonly ProspectCompany[];
  mode: SelectionMode;
  batch: ReturnType<typeof useBatchActions>;
}

/** The header of the list: title, toolbar, filter and selection. */
export function ListHead({ list, layout, width, isFiltered, main, shown, mode, batch }: ListHeadProps) {
  const { inChatCard = false, pickerMode = false, trashMode = false, readOnly = false } = list;
  // Without a filter prop the empty filter stands in, so the activity check, the chips and the
  // dialog key below always have an object to work on.
  const { searchQuery = '', advancedFilter: filter = EMPTY_PROSPECT_ADVANCED_FILTER } = list;
  const { onAdvancedFilterChange, filterOptionCompanies, availableTags, seaGroups } = list;
  const { isPhone, isDense } = layout;
  const [isFilterOpen, setIsFilterOpen] = useState(false);
  // The chips and the dialog get the same sources, so they draw their options from the same data.
  const sources: FilterSources = { filterOptionCompanies, availableTags, seaGroups };
  // A capability follows from its callback: leaving out onOpenImport, for example, makes canImport
  // false. hasCompanies is also true for an empty list that still expects companies.
  const entries = toolbarEntries({
    inChatCard,
    pickerMode,
    trashMode,
    readOnly,
    isLocked: mode.isLocked,
    isSelecting: mode.isOn,
    isPhone,
    canExport: batch.isExportAllowed,
    hasCompanies: list.companies.length > 0 || list.expectsCompanies === true,
    isFiltered,
    canSearch: list.onSearchQueryChange !== undefined,
    canFilter: onAdvancedFilterChange !== undefined,
    canImport: list.onOpenImport !== undefined,
    canOpenTrash: list.onOpenTrash !== undefined,
    canCloseTrash: list.onCloseTrash !== undefined,
  });
  const hasTitle = !isPhone && !inChatCard && !pickerMode && !list.hidePageTitle;
  const select = () => mode.setIsOn(true);
  // The check for undefined also lets TypeScript narrow the callback where hasChips guards it in
  // the JSX below.
  const hasChips = entries.showsChips && onAdvancedFilterChange !== undefined;
  // Also visible without search results: the selection applies to the next action.
  const hasSelection = useCustomerContext(({ selectedCompanyIds: ids }) => ids.length > 0);
  const isSelecting = mode.isOn && !readOnly;
  // An empty list with a remaining selection still counts, so that the user can see and clear it.
  const canSelect = list.companies.length > 0 || hasSelection;
  // Outside phones, an unlocked mode shows the summary even with nothing to select, because it
  // holds the way out of the mode. A locked mode cannot be left, so there it needs companies or a
  // selection.
  const hasSummary = isSelecting && !isPhone && (canSelect || !mode.isLocked);
  // "Select all" covers all main companies on a phone but only the current page elsewhere.
  // countFiltered is passed as a function, so the filter runs only when the toolbar asks for the
  // number. It counts filterOptionCompanies, not the companies in the list. The dialog is mounted
  // only while open, so each opening starts from the current filter.
  return (
    <header className={styles.head}>
      {hasTitle ? <h1 data-trash={trashMode || undefined}>{trashMode ? '回收站' : '潜客管理'}</h1> : null}
      {/* Phone pages show the tags above the list. */}
      {hasTitle || list.hidePageTitle ? list.filterHeaderSlot : null}
      {isSelecting && isPhone && canSelect ? (
        <Selection {...{ list, mode, batch, isPhone }} companies={main} />
      ) : null}
      {entries.showsToolbar ? (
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
          // Starts over if the filter changes meanwhile, for example because a tag was deleted.
          key={JSON.stringify(filter)}
          initialFilter={filter}
          onClose={() => setIsFilterOpen(false)}
          onApply={onAdvancedFilterChange}
        />
      ) : null}
    </header>
  );
}

interface SelectionProps extends Pick<ListHeadProps, 'list' | 'mode' | 'batch'> {
  isPhone: boolean;
  /** The companies that "select all" includes, unless they are blocked. */
  companies: readonly ProspectCompany[];
}

/**
 * One set of values and handlers feeds two views, so both select, count and limit in the same way.
 */
function Selection({ list, mode, batch, isPhone, companies }: SelectionProps) {
  const { selectionBlockReason, maxSelection, trashMode = false } = list;
  const store = useCustomerStore();
  // Keeps its identity while its inputs stay the same, and does the filtering only when called.
  const candidates = useCallback(
    () => selectable(companies, selectionBlockReason, trashMode),
    [companies, selectionBlockReason, trashMode],
  );
  // The store compares the candidates with the limit and returns whether they fit. The caller is
  // told only if they do not and a limit exists; a null limit never triggers the notice. The state
  // is read at the time of the press, so no subscription is needed.
  const selectAll = () => {
    const limit = selectionLimit(maxSelection);
    const isWithinLimit = store.getState().toggleSelectAll(candidates(), limit);
    if (!isWithinLimit && limit !== null) list.onSelectionLimitExceeded?.(limit);
  };
  // Counts selected ids that are not in list.companies: ids 1, 2 and 3 with companies 1 and 3 give
  // 1. It checks the whole list, so a selected company on another page is not hidden. An empty
  // selection skips the lookup, and since the selector returns a number, only a changed count
  // causes a render.
  const hiddenCount = useCustomerContext(({ selectedCompanyIds: ids }) =>
    ids.length ? ids.filter((id) => !companiesById(list.companies).has(id)).length : 0,
  );
  const shared = { candidates, hiddenCount, onSelectAll: selectAll };
  // The phone bar carries the batch actions itself. The summary has only clear and leave, as the
  // floating bar of the list runs the actions there.
  return isPhone ? (
    <PhoneSelectionBar
      {...shared}
      label="全选"
      actions={batch.actions}
      running={batch.running}
      onRun={batch.run}
    />
  ) : (
    <SelectionSummary
      {...shared}
      label="全选当前页"
      isLocked={mode.isLocked}
      onClear={() => store.getState().clearSelectedCompanies()}
      onLeave={() => mode.setIsOn(false)}
    />
  );
}
