import { useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { useBoard, useBoardState } from '../board/board-context';
import type { ShownGroup } from '../board/groups';
import { isNarrowed, pagesOf, WORKBENCH_PAGE_SIZE } from '../board/query';
import { PoolCompactWidthProvider } from '../cards/compact';
import { OutreachZeroPendingBanner } from '../furniture/OutreachZeroPendingBanner';
import { resolveWorkbenchPoolTotal, resolveWorkbenchStatusTabCount } from '../model/counts';
import { resolveWorkbenchEmptySurface, shouldShowZeroPendingBanner } from '../model/empty-surface';
import { AgentHeader } from './AgentHeader';
import { EmptyBoard } from './EmptyBoard';
import { GroupSection, MemberList } from './GroupSection';
import styles from './groups.module.css';
import { useBoardPlace } from './places';
import { pagerKey, SCROLLER, useStillList } from './use-still-list';

interface BoardBodyProps {
  groups: readonly ShownGroup[];
  /** Some assistant plans or looks for companies. */
  isAnyPlanning: boolean;
  /** How much of the list's top is covered. */
  stickyTop: number;
  width: number;
}

/** What takes a list's place begins at its top, right below what stays in view. */
function useFromTop(below: number) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const scroller = box.current?.closest(`[${SCROLLER}]`);
    const hidden = scroller && box.current ? topOf(scroller) + below - topOf(box.current) : 0;
    if (scroller && hidden > 0) scroller.scrollTop -= hidden;
    // Only when it appears.
    // oxlint-disable-next-line react/exhaustive-deps
  }, []);
  return box;
}
const Waiting = ({ below, style }: { below: number; style: CSSProperties }) => (
  <div ref={useFromTop(below)} className={styles.waiting} style={style}>
    <div>
      <LoadingComponent isModal={false} displayText="正在加载跨助手工作台…" />
    </div>
  </div>
);
const Emptied = ({ below, children }: { below: number; children: ReactNode }) => (
  <div ref={useFromTop(below)} className={styles.list}>
    {children}
  </div>
);
const topOf = (element: Element): number => element.getBoundingClientRect().top;

export function BoardBody({ groups, isAnyPlanning, stickyTop, width }: BoardBodyProps) {
  const board = useBoard();
  const { agents, isReadOnly, isOwn, isPlanning, isNarrow } = useBoardPlace();
  const { data, query, load, failure } = useBoardState((state) => state);
  const [folded, setFolded] = useState<readonly number[]>([]);
  const { ref: list, ...hand } = useStillList();
  const { agentId } = query;

  // As high as the window, whatever is in it: the toolbar above stays under the pointer that has pressed a tab.
  const height = { minHeight: `calc(100cqh - ${stickyTop}px)` };
  if (load === 'full') return <Waiting style={height} below={stickyTop} />;
  const retry = () => void board.load('full');
  if (!data || data.isMissing) return <LoadFailure fills text="触达工作台加载失败" onRetry={retry} />;

  // An administrator may operate those of others, but has to choose one of them himself.
  const first = agents.find(({ id }) => isOwn(id)) ?? agents.find(({ id }) => !isReadOnly(id));
  const defaultAgentId = agentId ?? first?.id ?? data.agents[0]?.agent_id ?? 0;
  const pool = {
    loading: false,
    refreshing: load === 'quiet',
    poolAllCount: resolveWorkbenchPoolTotal(data.statusCounts),
    pendingCount: data.statusCounts['pending_approval'] ?? 0,
    selectedStatuses: query.filter.poolStatuses,
    hasNonStatusFilters: isNarrowed(query),
  };
  const isPlanningHere = isPlanning(defaultAgentId) || (agentId === null && isAnyPlanning);
  const surface = resolveWorkbenchEmptySurface({
    ...pool,
    visibleCount: data.total,
    isPlanning: isPlanningHere,
    prospectTotal: data.prospectTotal,
  });
  // Where no company has a plan yet, nothing has ever waited; while plans are being written, more is about to.
  const plannedCount = resolveWorkbenchStatusTabCount(data.statusCounts, null);
  const single =
    agentId === null ? null : <AgentHeader agentId={agentId} mode="single" stickyTop={stickyTop} />;
  return (
    <div ref={list} className={styles.list} style={height} {...hand}>
      {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      {surface ? (
        <Emptied below={stickyTop}>
          {single}
          <EmptyBoard surface={surface} defaultAgentId={defaultAgentId || null} />
        </Emptied>
      ) : (
        <PoolCompactWidthProvider width={width}>
          {!isPlanningHere && shouldShowZeroPendingBanner({ ...pool, poolAllCount: plannedCount }) ? (
            <OutreachZeroPendingBanner
              approvedCount={data.statusCounts['in_progress'] ?? 0}
              compact={isNarrow}
            />
          ) : null}
          {single}
          {agentId === null ? (
            groups.map((group) => (
              <GroupSection
                key={group.agent.agent_id}
                group={group}
                stickyTop={stickyTop}
                isFolded={folded.includes(group.agent.agent_id)}
                onFold={() =>
                  setFolded((now) =>
                    now.includes(group.agent.agent_id)
                      ? now.filter((id) => id !== group.agent.agent_id)
                      : [...now, group.agent.agent_id],
                  )
                }
              />
            ))
          ) : (
            <MemberList agentId={agentId} members={data.members} />
          )}
          {agentId !== null && data.total > WORKBENCH_PAGE_SIZE ? (
            <div {...pagerKey(agentId)}>
              <ProspectListPaginationBar
                page={query.page}
                totalPages={pagesOf(data.total)}
                totalCount={data.total}
                loading={load !== null}
                forceCompact={isNarrow || undefined}
                onPageChange={(page) => void board.turnPage(page)}
              />
            </div>
          ) : null}
        </PoolCompactWidthProvider>
      )}
    </div>
  );
}
