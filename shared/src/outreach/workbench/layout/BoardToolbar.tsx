/*
 * Renders the sticky bar above the list, which switches between two modes. Without a selection it
 * offers status tabs, the filter dialog and the search; with one it shows a summary, a clear
 * button and the batch actions. Both modes derive from `useSelection`, so no separate mode is
 * stored. A narrow board moves the tabs or batch actions to a second line, and the progress text
 * of a batch appears in either mode.
 */
import { Funnel } from 'lucide-react';
import type { RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { Spinner } from '@/design/controls/loading';
import { FilterTabs } from '@/design/screen';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import {
  resolveWorkbenchSelectAllTriggerLabel,
  resolveWorkbenchSelectionSummary,
  resolveWorkbenchStatusTabCount,
} from '../model/counts';
import { countOutreachAdvancedFilterDimensions } from '../model/pool-filter';
import { BatchToolbar } from './BatchToolbar';
import { useSharedBoardProps } from './shared-props';
import { SearchBox } from './SearchBox';
import styles from './toolbar.module.css';
import { useSelection } from './use-selection';

/**
 * The first entry must stay the one for all companies, because `StatusTabs` falls back to index 0.
 * Its null status stands for no status filter.
 */
const WORKBENCH_STATUS_TABS = [
  { key: 'all', label: '全部', status: null },
  { key: 'pending_approval', label: '待审批', status: 'pending_approval' },
  { key: 'in_progress', label: '已审批', status: 'in_progress' },
  { key: 'paused', label: '暂停', status: 'paused' },
] as const;

function StatusTabs() {
  const board = useBoard();
  // While the companies are missing the counts are withheld too, so the tabs show plain labels
  // instead of numbers.
  const counts = useBoardState(({ data }) => (data?.areCompaniesMissing ? undefined : data?.statusCounts));
  const statuses = useBoardState(({ query }) => query.filter.poolStatuses);
  // A tab can express only one status. The filter ['paused'] marks the paused tab, while an empty
  // filter or one with two statuses gives null and marks the first tab.
  const onlyStatus = statuses.length === 1 ? statuses[0] : null;
  // The fallback also covers a single status that has no tab of its own.
  const current =
    WORKBENCH_STATUS_TABS.find(({ status }) => status === onlyStatus) ?? WORKBENCH_STATUS_TABS[0];
  return (
    <FilterTabs
      label="公司状态"
      tabs={WORKBENCH_STATUS_TABS.map(({ key, label, status }) => ({
        key,
        label: counts ? `${label}（${resolveWorkbenchStatusTabCount(counts, status)}）` : label,
      }))}
      chosen={current.key}
      onChoose={(key) =>
        void board.showStatus(WORKBENCH_STATUS_TABS.find((tab) => tab.key === key)?.status ?? null)
      }
    />
  );
}

/**
 * The checkbox has three displayed states: 'all' is checked, 'partial' is mixed, and the rest are
 * unchecked. It is locked while the selection is being gathered and while a batch runs, so the
 * selection can't be toggled here in the middle of either.
 */
function SelectAll({ state }: Pick<ReturnType<typeof useSelection>, 'state'>) {
  const board = useBoard();
  const isBatchRunning = useBatchRun(({ isRunning }) => isRunning);
  const isBusy = state === 'busy';
  return (
    <>
      {isBusy ? <Spinner size={16} /> : null}
      <Checkbox
        className={isBusy ? styles.loading : undefined}
        label="全选当前筛选条件下的所有潜客"
        hidesLabel
        mark={<span>{resolveWorkbenchSelectAllTriggerLabel(isBusy)}</span>}
        title="全选当前筛选条件下的所有潜客"
        checked={state === 'all' ? true : state === 'partial' ? 'mixed' : false}
        disabled={isBusy || isBatchRunning}
        onChange={() => void board.toggleAll()}
      />
    </>
  );
}

function FilterAndSearch() {
  const { store } = useBoard();
  // Counts from `query.filter` alone, so a search text kept elsewhere in the query doesn't raise
  // the number on the button. Zero hides both the number and the highlight.
  const filterCount = useBoardState(({ query }) => countOutreachAdvancedFilterDimensions(query.filter));
  return (
    <>
      <Button
        Icon={Funnel}
        className={filterCount ? styles.filtered : undefined}
        onClick={() => store.setState({ dialog: { kind: 'filter' } })}
      >
        筛选{filterCount ? ` (${filterCount})` : ''}
      </Button>
      <div className={styles.search}>
        <SearchBox />
      </div>
    </>
  );
}

/** Filters of the board; actions for the selected companies while there are any. */
export function BoardToolbar({ ref, top }: { ref: RefObject<HTMLDivElement | null>; top: number }) {
  const board = useBoard();
  const { isNarrow } = useSharedBoardProps();
  const progress = useBatchRun((state) => state.progress);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  // True only while the very first data is loading. Later full loads keep the old data, so the bar
  // doesn't vanish on each reload.
  const isFirstRead = useBoardState(({ data, load }) => !data && load === 'full');
  const selection = useSelection();
  const { selectedCount } = selection;
  const isSelectingAll = selection.state === 'busy';
  // Gathering all companies can begin with nothing selected. In that phase the count is 0 but the
  // state is 'busy', so the filters give way to a loading text.
  const showsFilters = !selectedCount && !isSelectingAll;
  const statusTabs = showsFilters ? <StatusTabs /> : null;
  // Built once and placed by width: at the end of the first line on a wide board, otherwise on the
  // second line, where it takes precedence over the tabs.
  const batchActions = selectedCount ? <BatchToolbar members={selection.members} /> : null;
  // The data attributes use `|| undefined` because React would write false as the text "false",
  // and the attribute would then still be present for a style rule that tests for it.
  return (
    <div
      ref={ref}
      className={styles.toolbar}
      style={{ top, scrollMarginTop: top }}
      data-narrow={isNarrow || undefined}
      data-hidden={isFirstRead || undefined}
    >
      <div className={styles.line}>
        <SelectAll state={selection.state} />
        {isNarrow && showsFilters ? null : <i className={styles.divider} />}
        {selectedCount ? (
          <>
            <span className={styles.summary}>{resolveWorkbenchSelectionSummary(selection)}</span>
            <Button
              size="small"
              tone="quiet"
              aria-label="清空已选"
              disabled={isBatchRunning}
              onClick={board.clearSelection}
            >
              清空
            </Button>
          </>
        ) : null}
        {!selectedCount && isSelectingAll ? (
          <span className={styles.summary}>正在拉取全部可选潜客…</span>
        ) : null}
        {isNarrow ? null : statusTabs}
        {progress ? (
          <span className={styles.summary} role="status">
            {progress}
          </span>
        ) : null}
        <div className={styles.end}>
          {isNarrow ? null : batchActions}
          {showsFilters ? <FilterAndSearch /> : null}
        </div>
      </div>
      {isNarrow ? <div className={styles.second}>{batchActions ?? statusTabs}</div> : null}
    </div>
  );
}
