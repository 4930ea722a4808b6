import { ArrowRight, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { useIsGuest } from '@/core/auth';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { ContentCard, GuestNotice, useStableList } from '@/design/screen';
import { CompanyRecordFilters } from '../records/CompanyRecordFilters';
import { CompanyRecordList } from '../records/CompanyRecordList';
import { keepPositions } from '../records/keep-positions';
import { useChecks, useChecksStore } from '../state/context';
import { countRecordPages, isFiltered } from '../state/record-pages';
import styles from './page.module.css';

const HOME_RECENT_LIMIT = 5;

/** Callbacks that open the report, chat and company of a record. */
export interface RecordNavigation {
  openReport: (reportKey: string, label: string, chatId?: number | null) => void;
  openConversation: (chatId: number, label: string) => void;
  openCompany: (companyId: number, label: string) => void;
}

/** The latest records, or all of them in pages. */
export function RecordSection({
  onPageTurned,
  ...navigation
}: RecordNavigation & { onPageTurned: () => void }) {
  const checks = useChecksStore().getState();
  const chat = ChatContext.useStoreApi();
  const listed = useChecks((state) => state.records);
  const movedAway = useChecks((state) => state.movedAway);
  const listVersion = useChecks((state) => state.listVersion);
  const shownQuery = useChecks((state) => state.shownQuery);
  const total = useChecks((state) => state.total);
  const page = useChecks((state) => state.page);
  const recordsLoading = useChecks((state) => state.recordsLoading);
  const hasFailed = useChecks((state) => state.hasFailed);
  const search = useChecks((state) => state.search);
  const keyword = useChecks((state) => state.keyword);
  const filter = useChecks((state) => state.filter);
  const { shown: records, hoverProps } = useStableList(listed, {
    key: listVersion,
    keep: (before, now) => (before && now ? keepPositions(before, now, movedAway) : now),
  });
  const [showAllRecords, setShowAllRecords] = useState(false);
  // Until the response to a new query arrives, the shown records are those of the previous one.
  const hasFilter = isFiltered(records ? shownQuery : { keyword, filter });
  const isCompact = !showAllRecords && !hasFilter;
  const pages = countRecordPages(total);

  const toggle = () => {
    if (showAllRecords) checks.goToRecordPage(1);
    setShowAllRecords(!showAllRecords);
  };
  return (
    <section className={styles.records} aria-label="最近背调">
      <div className={styles.recordsHead}>
        <h2>最近背调</h2>
        {records ? (
          <span>
            {hasFilter ? '筛选结果' : '全部公司'} · {total} 家
          </span>
        ) : null}
      </div>
      <div className={styles.tools}>
        <GeneralSearchInput
          value={search}
          onChangeText={checks.setSearch}
          onSubmitEditing={checks.applySearch}
          blurOnSubmit={false}
          placeholder="搜索公司或域名…"
          accessibilityLabel="搜索背调记录"
          loading={recordsLoading}
          style={{ flex: 1 }}
        />
        <IconButton
          Icon={RefreshCw}
          label="刷新背调记录"
          disabled={recordsLoading}
          onClick={() => void checks.refreshRecords()}
        />
        <CompanyRecordFilters value={filter} onChange={checks.setFilter} />
      </div>
      {records && hasFailed ? (
        <LoadFailure text="未能更新，显示的是上次的内容" onRetry={() => checks.loadRecords()} />
      ) : null}
      <div {...hoverProps}>
        <ContentCard holdsRows>
          {records?.length ? (
            <CompanyRecordList
              records={isCompact ? records.slice(0, HOME_RECENT_LIMIT) : records}
              onOpenReport={navigation.openReport}
              onOpenChat={(chatId, label, reportToReveal) => {
                // The chat may contain the results of several companies.
                chat.setState({ reportToReveal });
                navigation.openConversation(chatId, label);
              }}
              onOpenProspect={navigation.openCompany}
              onConfirmTask={checks.reviewCardTask}
              onDeleteRecord={checks.setRecordToDelete}
              onCheckAgain={checks.checkAgain}
              onChanged={checks.reload}
            />
          ) : (
            <div className={styles.instead}>
              <EmptyRecords hasFilter={hasFilter} />
            </div>
          )}
        </ContentCard>
      </div>
      {!hasFilter && (showAllRecords || total > HOME_RECENT_LIMIT) ? (
        <Button
          tone="quiet"
          className={styles.more}
          aria-label={showAllRecords ? '收起背调记录' : '查看全部背调记录'}
          onClick={toggle}
        >
          {showAllRecords ? '收起' : '查看全部背调记录'}
          {showAllRecords ? null : <ArrowRight size={14} aria-hidden />}
        </Button>
      ) : null}
      {!isCompact && pages > 1 ? (
        <ProspectListPaginationBar
          page={page}
          totalPages={pages}
          totalCount={total}
          loading={recordsLoading}
          onPageChange={(chosen) => {
            checks.goToRecordPage(chosen);
            onPageTurned();
          }}
        />
      ) : null}
    </section>
  );
}

/** Shown without records: a loading state, an error or an empty list. */
function EmptyRecords({ hasFilter }: { hasFilter: boolean }) {
  const isGuest = useIsGuest();
  const { loadRecords, clearRecordSearch } = useChecksStore().getState();
  const recordsLoading = useChecks((state) => state.recordsLoading);
  const isUnknown = useChecks((state) => state.hasFailed && !state.records);
  if (isGuest) return <GuestNotice text="登录后查看你的背调记录" />;
  if (recordsLoading) return <LoadingComponent isModal={false} displayText="背调记录加载中..." />;
  if (isUnknown) return <LoadFailure fills text="背调记录加载失败" onRetry={() => loadRecords()} />;
  if (!hasFilter) return <p>还没有背调记录</p>;
  return (
    <>
      <p>没有找到匹配的背调记录</p>
      <Button tone="quiet" aria-label="清空背调记录搜索和筛选" onClick={clearRecordSearch}>
        清空搜索和筛选
      </Button>
    </>
  );
}
