import { useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardData } from '../board/board-data';
import type { BoardGroup } from '../board/groups';
import { hasSearchOrFilters, WORKBENCH_PAGE_SIZE, type BoardQuery } from '../board/query';
import { PoolCompactWidthProvider } from '../cards/compact';
import { OutreachZeroPendingBanner } from '../banners/OutreachZeroPendingBanner';
import { resolveWorkbenchPoolTotal, resolveWorkbenchStatusTabCount } from '../model/counts';
import { resolveWorkbenchEmptySurface, shouldShowZeroPendingBanner } from '../model/empty-surface';
import { AgentHeader } from './AgentHeader';
import { EmptyBoard } from './EmptyBoard';
import { GroupSection, MemberList, MemberPager } from './GroupSection';
import styles from './groups.module.css';
import { useSharedBoardProps } from './shared-props';
import { useInteraction } from './use-interaction';
import { scrollToTop, useKeptPosition } from './use-kept-position';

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

/** What to show in place of an empty list, and whether to show above a list that nothing awaits approval any more. */
function resolveEmptyState(data: BoardData, query: BoardQuery, isPlanning: boolean) {
  const pool = {
    poolAllCount: resolveWorkbenchPoolTotal(data.statusCounts),
    pendingCount: data.statusCounts['pending_approval'] ?? 0,
    selectedStatuses: query.filter.poolStatuses,
    hasNonStatusFilters: hasSearchOrFilters(query),
  };
  const surface = resolveWorkbenchEmptySurface({
    ...pool,
    // A mail that is being edited stays in the list even if its company no longer matches.
    visibleCount: Math.max(data.total, data.members.length),
    isPlanning,
    prospectTotal: data.prospectTotal,
  });
  // Before the first plan nothing was ever pending, and while planning, approvals will follow.
  const hasOpenPlans = resolveWorkbenchStatusTabCount(data.statusCounts, null) > 0;
  const showsZeroPending = hasOpenPlans && !isPlanning && shouldShowZeroPendingBanner(pool);
  return { surface, showsZeroPending };
}

/** The companies of the selected assistant, or of all, grouped by assistant. */
export function BoardBody({ groups, isAnyPlanning, stickyTop, width }: BoardBodyProps) {
  const board = useBoard();
  const { agents, isReadOnly, isOwn, isPlanning, isNarrow } = useSharedBoardProps();
  const state = useBoardState((current) => current);
  const { data, previousView, load, failure } = state;
  // While a search loads, the previous companies stay displayed.
  const { query } = previousView ?? state;
  const [collapsedIds, setCollapsedIds] = useState<readonly number[]>([]);
  const list = useKeptPosition(stickyTop);
  const interactionHandlers = useInteraction();
  const { agentId } = query;

  // At least as high as the visible area, so that the toolbar stays under the pointer after a click on a tab.
  const height = { minHeight: `calc(100cqh - ${stickyTop}px)` };
  if (load === 'full' && !previousView) return <LoadingList style={height} stickyTop={stickyTop} />;
  const retry = () => void board.load();
  if (!data || data.areCompaniesMissing)
    return <LoadFailure fills text="触达工作台加载失败" onRetry={retry} />;

  // An administrator adds companies to a colleague's assistant only if he selects it, or has none of his own.
  const preferred = agents.find(({ id }) => isOwn(id)) ?? agents.find(({ id }) => !isReadOnly(id));
  const defaultAgentId = agentId ?? preferred?.id ?? data.agents[0]?.agent_id ?? 0;
  const isPlanningHere = isPlanning(defaultAgentId) || (agentId === null && isAnyPlanning);
  const { surface, showsZeroPending } = resolveEmptyState(data, query, isPlanningHere);
  const selectedAgentHeader =
    agentId === null ? null : <AgentHeader agentId={agentId} mode="single" stickyTop={stickyTop} />;
  const toggleGroup = (id: number) =>
    setCollapsedIds((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
  return (
    <div
      ref={list}
      className={styles.list}
      style={height}
      aria-busy={load === 'full'}
      {...interactionHandlers}
    >
      {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      {surface ? (
        <EmptyList stickyTop={stickyTop}>
          {selectedAgentHeader}
          <EmptyBoard surface={surface} defaultAgentId={defaultAgentId || null} />
        </EmptyList>
      ) : (
        <PoolCompactWidthProvider width={width}>
          {showsZeroPending ? (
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
            <MemberPager
              agentId={agentId}
              page={query.page}
              count={data.total}
              isLoading={load !== null}
              onPageChange={(page) => void board.openPage(page)}
            />
          ) : null}
        </PoolCompactWidthProvider>
      )}
    </div>
  );
}
