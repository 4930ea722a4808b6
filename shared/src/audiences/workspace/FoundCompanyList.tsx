/*
 * Renders the companies that `results` holds for the bucket selected in `run.state`, narrowed in
 * memory by text search and advanced filter. Search text, filter and selection mode belong to the
 * caller: edits leave through `changeView` and return in `view`, while bucket changes and opened
 * companies go to the run reducer through `dispatch`. Local state covers just the closed offer and
 * the visible pagination. Notices above the list tell of a stale, partial or truncated result, and
 * `loadingContent` supplies what stands in for the list while no company is loaded.
 */
import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { SegmentedControl } from '@/design/controls/segments';
import { formatCount } from '@/platform/format-count';
import type { ProspectCompany } from '@/prospects/data/company';
import { applyProspectAdvancedFilter } from '@/prospects/filter/apply';
import { applyProspectTextSearch } from '@/prospects/filter/search';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { CompanyCardList } from '@/prospects/shared-parts';
import { useCustomerContext } from '@/prospects/store/store';
import { FindMore } from './FindMore';
import { resolveAudienceResultEmptyText } from './results';
import type { Bucket } from './run-state';
import type { Results } from './use-results';
import type { Run } from './use-run';
import type { ViewSettings } from './view-settings';
import styles from './workspace.module.css';

/**
 * The segments appear in this order. Each value is sent unchanged in the `bucket` event and is
 * also the key into `counts`.
 */
const BUCKETS: readonly [Bucket, label: string][] = [
  ['all', '全部'],
  ['current', '最近一次'],
  ['past', '往期'],
];

interface Props {
  run: Run;
  results: Results;
  view: ViewSettings;
  /**
   * Gets only the settings that change, so the caller has to merge them into the current ones.
   * Replacing them would, for example, drop the search text when the filter changes.
   */
  changeView: (change: Partial<ViewSettings>) => void;
  openRunChatComposer: (request: ChatComposerRequest) => void;
  followUpLabel: string;
  onQuote: (companies: readonly ProspectCompany[]) => void;
  /** Opens the confirmation of a new run; null for a colleague's audience. */
  onStart: (() => void) | null;
}

/** The companies of the selected bucket, with search and filter. */
export function FoundCompanyList({
  run,
  results,
  view,
  changeView,
  openRunChatComposer,
  followUpLabel,
  onQuote,
  onStart,
}: Props) {
  // While `areCountsKnown` is false, the segments leave the number out of both the visible count
  // and the accessible label.
  const { state, dispatch, counts, areCountsKnown } = run;
  const { bucket, side } = state;
  const { companies, markRead, reload } = results;
  const { search, filter, isSelecting } = view;
  const hasSelection = useCustomerContext((store) => store.selectedCompanyIds.length > 0);
  const [hasPagination, setHasPagination] = useState(false);
  // Closing moves the offer from above the list into its footer and does not remove it. The choice
  // lasts as long as this component stays mounted.
  const [isOfferClosed, setOfferClosed] = useState(false);
  // The filter sees only the matches of the text search. Both work on the loaded companies, so a
  // company beyond the listed maximum cannot be found here.
  const visibleCompanies = useMemo(
    () => applyProspectAdvancedFilter(applyProspectTextSearch(companies, search), filter),
    [companies, search, filter],
  );
  // Opening has two effects: the reducer opens or activates the company's tab in the side panel,
  // and `markRead` updates the results.
  const openCompany = useCallback(
    (company: ProspectCompany) => {
      dispatch({ type: 'openCompany', company });
      markRead(company);
    },
    [dispatch, markRead],
  );

  // Counts the companies before search and filter. A search without matches therefore ends in the
  // empty text, not in the loading or failure content, and the notice of a stale or partial list
  // stays visible.
  const hasCompanies = companies.length > 0;
  // A run costs points, so it is not offered just because the list failed to load.
  const isUnavailable = results.failure !== null && !hasCompanies;
  // An open side tab suppresses the offer as well, in both its floating and its footer form.
  const canOfferRun = !run.startBlocked && !side.tabs.length && !isUnavailable;
  // Null covers two cases, a run that cannot be offered now and a colleague's audience without
  // `onStart`, so the markup below needs just one check.
  const startFromOffer = canOfferRun ? onStart : null;
  // The offer floats above the list until it is closed, then it is the list's last row. While companies are selected,
  // the batch actions take its place.
  const isOfferFloating = startFromOffer !== null && !isOfferClosed && !(isSelecting && hasSelection);
  // The footer slot and the element after the list place the offer together. Closed, it is the
  // footer; floating over companies, the footer is only a spacer; floating over an empty list, no
  // spacer is needed. `listFilterKey` joins bucket, search and filter, so a change to one of them
  // gives a new key.
  return (
    <div className={styles.results}>
      {hasCompanies && (results.failure || results.isPartial) ? (
        <LoadFailure
          className={styles.stale}
          text={results.failure ? '未能更新，显示的是上次的内容' : '只读到一部分客户'}
          onRetry={reload}
        />
      ) : null}
      {results.isTruncated ? (
        <p className={styles.truncated}>
          这里只列出前 {formatCount(companies.length)} 家，也只在其中搜索和筛选；全部请到「客户」查看
        </p>
      ) : null}
      <CompanyCardList
        companies={visibleCompanies}
        externalList
        expectsCompanies={results.isLoading && run.total !== 0}
        hidePageTitle
        stretchContent
        transparentSurface
        openDetailOnPress
        selectionMode={isSelecting}
        onSelectionModeChange={(isOn) => changeView({ isSelecting: isOn })}
        searchQuery={search}
        onSearchQueryChange={(text) => changeView({ search: text })}
        advancedFilter={filter}
        onAdvancedFilterChange={(next) => changeView({ filter: next })}
        filterOptionCompanies={companies}
        listFilterKey={[bucket, search, JSON.stringify(filter)].join('|')}
        listQueryTrailingSlot={
          <SegmentedControl
            label="客户范围"
            size="small"
            className={styles.buckets}
            value={bucket}
            onChange={(next) => dispatch({ type: 'bucket', bucket: next })}
            segments={BUCKETS.map(([value, label]) =>
              areCountsKnown
                ? {
                    value,
                    label,
                    count: counts[value],
                    accessibilityLabel: `查看${label} ${counts[value]}`,
                  }
                : { value, label, accessibilityLabel: `查看${label}` },
            )}
          />
        }
        onOpenDetail={openCompany}
        onCompanyOpened={markRead}
        onOpenChatComposer={openRunChatComposer}
        onBatchQuoteFollowUp={onQuote}
        followUpLabel={followUpLabel}
        onPaginationVisibleChange={setHasPagination}
        listFooterSlot={
          startFromOffer && isOfferClosed ? (
            <FindMore onStart={startFromOffer} />
          ) : isOfferFloating && hasCompanies ? (
            // Room to scroll the last company above the offer.
            <div className={styles.offerSpace} />
          ) : null
        }
        emptyContent={hasCompanies ? undefined : loadingContent(results)}
        // Without a run, the text asks the user to start one, which only the owner can.
        emptyText={
          onStart || run.isRunActive ? resolveAudienceResultEmptyText(bucket, run.isRunActive) : '还没有客户'
        }
      />
      {startFromOffer && isOfferFloating ? (
        <FindMore
          onStart={startFromOffer}
          onClose={() => setOfferClosed(true)}
          isAbovePagination={hasPagination}
        />
      ) : null}
    </div>
  );
}

/** Replaces the empty list while it is loading or after a failure. */
function loadingContent({ currentListPending, isLoading, failure, reload }: Results): ReactNode {
  // The first match wins: a pending run hides an earlier failure, and a failure hides the spinner.
  // Undefined means that loading ended without companies, which leaves the explanation to
  // `emptyText`.
  if (currentListPending) return <Waiting text="正在开始找客…" />;
  if (failure) return <LoadFailure fills text="客户加载失败" onRetry={reload} />;
  return isLoading ? <Waiting text="正在加载客户…" /> : undefined;
}
/**
 * The `status` role lets screen readers announce the text without moving the focus.
 */
const Waiting = ({ text }: { text: string }) => (
  <div className={styles.waiting} role="status">
    <Spinner size={24} />
    {text}
  </div>
);
