import { useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardGroup } from '../board/groups';
import { hasSearchOrFilters, pageCountOf, WORKBENCH_PAGE_SIZE } from '../board/query';
import { PoolCompactWidthProvider } from '../cards/compact';
import { OutreachZeroPendingBanner } from '../banners/OutreachZeroPendingBanner';
import { resolveWorkbenchPoolTotal, resolveWorkbenchStatusTabCount } from '../model/counts';
import { resolveWorkbenchEmptySurface, shouldShowZeroPendingBanner } from '../model/empty-surface';
import { AgentHeader } from './AgentHeader';
import { EmptyBoard } from './EmptyBoard';
import { GroupSection, MemberList } from './GroupSection';
import styles from './groups.module.css';
import { useSharedBoardProps } from './shared-props';
import { pagerAnchor, scrollToTop, useListFreeze } from './use-list-freeze';

interface BoardBodyProps {
  groups: readonly BoardGroup[];
  /** An assistant is planning or searching for companies. */
  isAnyPlanning: boolean;
  /** Height of the sticky bars that cover the top of the list. */
  stickyTop: number;
  width: number;
}

/** Scrolls to the top of an element that replaces the list, just below the sticky bars. */
function useScrollToTop(stickyTop: number) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (box.current) scrollToTop(box.current, stickyTop);
    // Only on mount.
    // oxlint-disable-next-line react/exhaustive-deps
  }, []);
  return box;
}
const LoadingList = ({ stickyTop, style }: { stickyTop: number; style: CSSProperties }) => (
  <div ref={useScrollToTop(stickyTop)} className={styles.waiting} style={style}>
    <div>
      <LoadingComponent isModal={false} displayText="正在加载跨助手工作台…" />
    </div>
  </div>
);
const EmptyList = ({ stickyTop, children }: { stickyTop: number; children: ReactNode }) => (
  <div ref={useScrollToTop(stickyTop)} className={styles.list}>
    {children}
  </div>
);

export function BoardBody({ groups, isAnyPlanning, stickyTop, width }: BoardBodyProps) {
  const board = useBoard();
  const { agents, isReadOnly, isOwn, isPlanning, isNarrow } = useSharedBoardProps();
  const state = useBoardState((current) => current);
  const { data, previousView, load, failure } = state;
  const { query } = previousView ?? state;
  const [collapsedIds, setCollapsedIds] = useState<readonly number[]>([]);
  const { ref: list, ...handlers } = useListFreeze(stickyTop);
  const { agentId } = query;

  // At least as high as the window, so that the toolbar stays under the pointer after a click on a tab.
  const height = { minHeight: `calc(100cqh - ${stickyTop}px)` };
  if (load === 'full' && !previousView) return <LoadingList style={height} stickyTop={stickyTop} />;
  const retry = () => void board.load();
  if (!data || data.isMissing) return <LoadFailure fills text="触达工作台加载失败" onRetry={retry} />;

  // Prefers the user's own assistants; an administrator has to select others' explicitly.
  const preferred = agents.find(({ id }) => isOwn(id)) ?? agents.find(({ id }) => !isReadOnly(id));
  const defaultAgentId = agentId ?? preferred?.id ?? data.agents[0]?.agent_id ?? 0;
  const pool = {
    poolAllCount: resolveWorkbenchPoolTotal(data.statusCounts),
    pendingCount: data.statusCounts['pending_approval'] ?? 0,
    selectedStatuses: query.filter.poolStatuses,
    hasNonStatusFilters: hasSearchOrFilters(query),
  };
  const isPlanningHere = isPlanning(defaultAgentId) || (agentId === null && isAnyPlanning);
  const surface = resolveWorkbenchEmptySurface({
    ...pool,
    // A mail that is being edited stays in the list even if its company no longer matches.
    visibleCount: Math.max(data.total, data.members.length),
    isPlanning: isPlanningHere,
    prospectTotal: data.prospectTotal,
  });
  // Without a planned company nothing was ever pending, and while planning, approvals will follow.
  const hasPlans = resolveWorkbenchStatusTabCount(data.statusCounts, null) > 0;
  const hasClearedPending = hasPlans && !isPlanningHere && shouldShowZeroPendingBanner(pool);
  const selectedAgentHeader =
    agentId === null ? null : <AgentHeader agentId={agentId} mode="single" stickyTop={stickyTop} />;
  const toggleGroup = (id: number) =>
    setCollapsedIds((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
  return (
    <div ref={list} className={styles.list} style={height} aria-busy={load === 'full'} {...handlers}>
      {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      {surface ? (
        <EmptyList stickyTop={stickyTop}>
          {selectedAgentHeader}
          <EmptyBoard surface={surface} defaultAgentId={defaultAgentId || null} />
        </EmptyList>
      ) : (
        <PoolCompactWidthProvider width={width}>
          {hasClearedPending ? (
            <OutreachZeroPendingBanner
              approvedCount={data.statusCounts['in_progress'] ?? 0}
              compact={isNarrow}
            />
          ) : null}
          {selectedAgentHeader}
          {agentId === null ? (
            groups.map((group) => (
              <GroupSection
                key={group.agent.agent_id}
                group={group}
                stickyTop={stickyTop}
                isCollapsedByUser={collapsedIds.includes(group.agent.agent_id)}
                onToggle={() => toggleGroup(group.agent.agent_id)}
              />
            ))
          ) : (
            <MemberList agentId={agentId} members={data.members} />
          )}
          {agentId !== null && data.total > WORKBENCH_PAGE_SIZE ? (
            <div {...pagerAnchor(agentId)}>
              <ProspectListPaginationBar
                page={query.page}
                totalPages={pageCountOf(data.total)}
                totalCount={data.total}
                loading={load !== null}
                forceCompact={isNarrow || undefined}
                onPageChange={(page) => void board.openPage(page)}
              />
            </div>
          ) : null}
        </PoolCompactWidthProvider>
      )}
    </div>
  );
}
