/*
 * Wires the hooks of a company list together and renders what they return. Layout and load state
 * are computed first, the ordered entries build on them, and the row settings build on the pages
 * of those entries. Selection mode, batch actions and lifecycle confirmation are created once
 * here, so the header, the floating bar and the rows act on the same state. The header sits above
 * a scrolling shell, whose rows come from a flat array of typed entries that renderEntry maps to
 * components.
 */
import { useEffect, type ReactNode } from 'react';
import { Spinner } from '@/design/controls/loading';
import { isProspectAdvancedFilterActive } from '../filter/model';
import { CompanyGeneratingSkeletonCard } from '../card/CompanyGeneratingSkeletonCard';
import { CompanyDialogsProvider } from '../grouping/CompanyDialogsProvider';
import { useCustomerContext } from '../store/store';
import { CompanyRow } from './rows/CompanyRow';
import { rowSpace, type CompanyListEntry } from './rows/entries';
import styles from './list.module.css';
import { ListEntries } from './rows/ListEntries';
import { ListHead } from './head/ListHead';
import { EmptyList, FailureNotice, NONE_MATCHES } from './notices';
import type { CompanyCardListProps } from './props';
import { ListPager, ProspectListShell } from './ProspectListShell';
import rowStyles from './rows/rows.module.css';
import { MoreCustomersButton, RelatedToggle, SectionToggle } from './rows/SectionHeaders';
import { BatchBar } from './selection/SelectionBars';
import { useBatchActions } from './selection/use-batch-actions';
import { useAnchorRow } from './rows/use-anchor-row';
import { useLifecycleConfirmation } from './selection/use-lifecycle-confirmation';
import { useListEntries } from './use-list-entries';
import { useListLayout } from './use-list-layout';
import { useListLoads } from './use-list-loads';
import { useRowSettings } from './rows/use-row-settings';
import { useDeselectBlocked } from './selection/deselect';
import { useSelectionMode } from './selection/use-selection-mode';

/**
 * A query of blanks counts as no search, so '  ' without an active advanced filter gives false. A
 * missing query or filter is inactive too.
 */
const hasFilter = ({ searchQuery = '', advancedFilter }: CompanyCardListProps): boolean =>
  searchQuery.trim() !== '' || (!!advancedFilter && isProspectAdvancedFilterActive(advancedFilter));

/** The list of companies for all screens. It fills the height of its parent and scrolls inside. */
export function CompanyCardList(props: CompanyCardListProps) {
  const { inChatCard = false, selectionBlockReason, scroller, onPaginationVisibleChange } = props;
  // The width is only usable after measuring, so isMeasured holds back the entries and rows below.
  const { box, width, layout, isMeasured } = useListLayout(props);
  const isFiltered = hasFilter(props);
  const loads = useListLoads(props, isFiltered);
  const { isBootstrapping, isGenerating } = loads;
  const mode = useSelectionMode(props);
  useDeselectBlocked(props.companies, selectionBlockReason);
  // isReady needs both a measured layout and the end of bootstrapping; one alone is not enough.
  const list = useListEntries(props, { layout, isGenerating, isReady: isMeasured && !isBootstrapping });
  const { pages, entries, expanded, toggle } = list;
  // Must come before the batch actions and the row settings, which both take it. Single rows and
  // batches thus share one confirmation dialog, rendered at the end of the list.
  const lifecycle = useLifecycleConfirmation({
    trash: props.onTrashCompanies,
    restore: props.onRestoreCompanies,
  });
  const batch = useBatchActions(props, mode, lifecycle, list.listInOrder);
  const rowSettings = useRowSettings(props, {
    layout,
    width,
    position: pages.position,
    isSelecting: mode.isOn,
    confirmOne: lifecycle.confirmOne,
  });
  // Changes when a setting that affects the row layout changes. With isDense true, forceNarrowRow
  // false and inChatCard false it is 'true false false'. The anchor hook and ListEntries get the
  // same key, so both see the same change.
  const rowLayoutKey = `${layout.isDense} ${rowSettings.card.forceNarrowRow} ${inChatCard}`;
  useAnchorRow(pages.scroller, pages.place, width, rowLayoutKey);
  const clearSelection = useCustomerContext((state) => state.clearSelectedCompanies);

  // A paged layout with a single page has no pager, so totalPages must be at least 2.
  const hasPager = layout.isPaged && pages.totalPages > 1;
  // Reports after the first render and again whenever hasPager or the callback changes. A caller
  // that passes a new function on each render is called after each render.
  useEffect(() => onPaginationVisibleChange?.(hasPager), [onPaginationVisibleChange, hasPager]);

  // Counts companies, not entries, so a skeleton or a section header alone still leaves the list
  // empty.
  const isEmpty = !list.sorted.length;
  // While companies are being generated, an empty list shows no empty message.
  const showsEmptyList = isEmpty && !isGenerating;
  const hasRows = isMeasured && !isEmpty;
  // A long list only has its height after the first render.
  useEffect(() => {
    // Whatever the callback returns becomes the cleanup of the effect. It runs when the list loses
    // its rows, when the callback changes and on unmount; rows that come back hand over the
    // element again.
    if (hasRows) return scroller?.(pages.scroller.current);
    return undefined;
  }, [hasRows, scroller, pages.scroller]);
  // Undefined hides both buttons that ask for more: the one in the header of the current section
  // and the one in the footer.
  const requestMore = isEmpty || props.readOnly || isGenerating ? undefined : props.onRequestMoreCustomers;

  // Only companies of earlier rounds match the filter, so the latest round shows a notice.
  const isLatestRoundEmpty =
    isFiltered && !isEmpty && !isGenerating && expanded.current && !list.latest.length;

  // Shared by the pager of the past rounds and the pager below the list, so both show the same
  // load state.
  const pagerLoads = { loading: isBootstrapping, isGrowing: loads.isGrowing };
  const renderEntry = (entry: CompanyListEntry): ReactNode => {
    // Each entry type has its own case. A new type needs one here too, or its row renders nothing.
    switch (entry.type) {
      // At most the first row of the current section is a tour step, and none is on phones. The
      // block reason is worked out only in selection mode; otherwise the row gets undefined.
      case 'company':
        return (
          <CompanyRow
            company={entry.company}
            settings={rowSettings}
            isTourStep={!layout.isPhone && entry.sectionKey === 'current' && entry.index === 0}
            blockReason={mode.isOn ? selectionBlockReason?.(entry.company) : undefined}
            {...rowSpace(entry, { isDense: layout.isDense, isGenerating })}
          />
        );
      case 'round-header-current':
        return (
          <SectionToggle
            title="最近一轮对话挖掘客户"
            isExpanded={expanded.current}
            onToggle={() => toggle('current')}
            hint={isLatestRoundEmpty ? NONE_MATCHES : undefined}
            end={requestMore ? <MoreCustomersButton isFilled onPress={requestMore} /> : null}
          />
        );
      case 'round-header-past':
        return (
          <SectionToggle
            title="往期对话挖掘客户"
            isExpanded={expanded.past}
            onToggle={() => toggle('past')}
          />
        );
      // This pager scrolls with the rows and turns the pages of the past section, apart from the
      // pager that the shell keeps below the scroller.
      case 'past-pagination':
        return <ListPager {...list.pastPager} {...pagerLoads} />;
      case 'reference-header':
        return (
          <RelatedToggle
            count={entry.count}
            onlyReference={entry.onlyReference}
            isExpanded={expanded.reference}
            onToggle={() => toggle('reference')}
          />
        );
      // The gap is 6 towards a neighbour and 12 at an open end. With content above and no section
      // below, the padding is 6 at the top and 12 at the bottom.
      case 'generating-skeleton':
        return (
          <div
            className={rowStyles.row}
            style={{
              paddingTop: entry.hasContentAbove ? 6 : 12,
              paddingBottom: entry.hasSectionBelow ? 6 : 12,
            }}
          >
            <div role="status" aria-label="正在发现更多客户">
              <CompanyGeneratingSkeletonCard />
            </div>
          </div>
        );
    }
  };

  // The floating bar is left out on phones, where the header has its own selection bar. A failure
  // notice gives way to EmptyList, which receives the loads itself, so the two never appear
  // together.
  return (
    <CompanyDialogsProvider>
      <div
        ref={box}
        className={styles.list}
        data-plain={props.transparentSurface || undefined}
        data-wide={props.stretchContent || undefined}
      >
        <ListHead
          {...{ list: props, layout, width, isFiltered, mode, batch }}
          main={list.main}
          shown={list.shown}
        />
        <ProspectListShell
          scroller={pages.scroller}
          onScroll={pages.onScroll}
          {...list.hoverProps}
          bar={
            mode.isOn && !mode.isLocked && !layout.isPhone ? (
              <BatchBar
                actions={batch.actions}
                running={batch.running}
                onRun={batch.run}
                onClear={clearSelection}
              />
            ) : null
          }
          pagination={
            hasPager
              ? {
                  ...pagerLoads,
                  page: pages.page,
                  totalPages: pages.totalPages,
                  totalCount: list.main.length,
                  onPageChange: pages.showPage,
                  forceCompact: layout.hasCompactPager,
                }
              : null
          }
        >
          {loads.hasFailed && !showsEmptyList ? <FailureNotice isEmpty={isEmpty} loads={loads} /> : null}
          {isMeasured ? (
            <ListEntries
              {...{ entries, rowLayoutKey, renderEntry }}
              scroller={pages.scroller}
              firstVisible={pages.firstVisible}
            />
          ) : null}
          {showsEmptyList ? <EmptyList list={props} isFiltered={isFiltered} loads={loads} /> : null}
          <footer className={styles.foot}>
            {props.listFooterSlot}
            {requestMore && !inChatCard ? <MoreCustomersButton onPress={requestMore} /> : null}
            {/* While the first complete load is running, an empty list says so itself. */}
            {loads.isLoadingMore && !(isEmpty && loads.isGrowing) ? <Spinner size={20} /> : null}
          </footer>
        </ProspectListShell>
        {batch.dialog}
        {lifecycle.dialog}
      </div>
    </CompanyDialogsProvider>
  );
}
