/*
 * Lays out the whole board and connects its data with the parts. Polling keeps the data fresh,
 * useGroups arranges it by assistant, and two providers pass shared props to headers and cards.
 * Measured heights of the chips and the toolbar decide where the sticky parts below them stop.
 * Notices about waiting companies depend on what is currently listed, while chips and scope follow
 * the query at once.
 */
import { useEffect, useEffectEvent, useMemo, useRef, type RefObject } from 'react';
import { useCreditStore } from '@/credit/store';
import { useBoard, useBoardState } from '../board/board-context';
import { arrangeGroups, type BoardGroup } from '../board/groups';
import type { OutreachWorkbenchViewProps } from '../board/props';
import { hasSearchOrFilters } from '../board/query';
import { useIsOwn } from '../board/use-access';
import { usePolling } from '../board/use-polling';
import { OutreachPointsHoldBanner } from '../banners/OutreachPointsHoldBanner';
import { AgentChips } from './AgentChips';
import styles from './board.module.css';
import { BoardBody } from './BoardBody';
import { BoardDialogs } from '../dialogs/BoardDialogs';
import { DailySummary } from './DailySummary';
import { SharedBoardPropsProvider, SharedCardPropsProvider, type SharedCardProps } from './shared-props';
import { MailboxNotice, PendingBar, PendingByAgent } from './Notices';
import { BoardToolbar } from './BoardToolbar';
import { useBoardLayout, useSize } from './use-layout-size';
import { usePlanning } from './use-planning';

type BoardProps = OutreachWorkbenchViewProps & Pick<SharedCardProps, 'isReadOnly' | 'actions'>;

/** Updates the displayed points: scheduled mails use some up while the user does nothing. */
function useNewestPoints(balance: number | null): void {
  // The store is read inside the effect rather than subscribed to, so only a new balance from the
  // board triggers the comparison. A board balance of 80 against 100 displayed refreshes; null, or
  // points that have not loaded yet, do nothing.
  const credit = useCreditStore();
  useEffect(() => {
    const { credit: displayedBalance, creditLoaded, refreshCredit } = credit.getState();
    if (balance !== null && creditLoaded && balance !== displayedBalance) void refreshCredit();
  }, [credit, balance]);
}

/** The companies by assistant. While a search loads, they are still those of the previous query. */
function useGroups(): readonly BoardGroup[] {
  const data = useBoardState((state) => state.data);
  // Query and pages must come from the same view: mixing the new query with the old pages would
  // arrange companies under a filter they were not loaded for.
  const query = useBoardState((state) => (state.previousView ?? state).query);
  const pages = useBoardState((state) => (state.previousView ?? state).pages);
  const frozenOrder = useBoardState((state) => state.frozenOrder);
  // Keeps the same array until one of its inputs changes, so unrelated renders do not arrange the
  // groups again.
  return useMemo(
    () => (data ? arrangeGroups(data, query, pages, frozenOrder) : []),
    [data, query, pages, frozenOrder],
  );
}

/**
 * Returns a function that scrolls to the companies below the toolbar. They may be below the fold, so a new filter would have no
 * visible effect.
 * @param isLinked a link has opened the board for these companies: scrolls to them once they are loaded, if the board is narrow
 */
function useShowCompanies(
  toolbar: RefObject<HTMLElement | null>,
  isNarrow: boolean,
  isLinked: boolean,
): () => void {
  // An effect event reads the current isNarrow without making it a dependency. As a dependency, it
  // would make a linked board jump whenever the window becomes narrow.
  const showLinked = useEffectEvent(() => {
    if (isNarrow) toolbar.current?.scrollIntoView();
  });
  useEffect(() => {
    if (isLinked) showLinked();
  }, [isLinked]);
  // Unlike the scroll for a link, this one runs at any width, since it answers a press.
  return () => toolbar.current?.scrollIntoView({ behavior: 'smooth' });
}

export function Board(props: BoardProps) {
  const { agents, isReadOnly, actions, selectedCompanyId, onSelectAgentId, onOpenConfig } = props;
  const board = useBoard();
  const data = useBoardState((state) => state.data);
  // The current query, not the previous view's, so a chip shows as chosen while its companies
  // still load.
  const query = useBoardState((state) => state.query);
  const groups = useGroups();
  // Follows the previous view during loading, like the groups, so the notice and the companies
  // change together.
  const isFiltered = useBoardState((state) => hasSearchOrFilters((state.previousView ?? state).query));
  const { isPlanning, isAnyPlanning, pollIntervalMs } = usePlanning(agents, isReadOnly);
  // Polls only if there is at least one assistant.
  usePolling(pollIntervalMs, agents.length > 0);
  useNewestPoints(data?.pointsBalance ?? null);

  const layout = useBoardLayout();
  const chips = useRef<HTMLDivElement>(null);
  const toolbar = useRef<HTMLDivElement>(null);
  const chipsHeight = useSize(chips).height;
  const toolbarHeight = useSize(toolbar).height;
  // Without sticky chips the toolbar sticks to the very top. With chips of 48 px and a toolbar of
  // 56 px, the toolbar stops at 48 and the group headers at 104; without sticky chips these are 0
  // and 56.
  const toolbarTop = layout.areChipsSticky ? chipsHeight : 0;
  // Becomes true only when the data arrives, which is what makes the effect in useShowCompanies
  // wait for the companies.
  const isLinked = data !== null && props.initialFilter !== null;
  const showCompanies = useShowCompanies(toolbar, layout.isNarrow, isLinked);

  const isOwn = useIsOwn(agents);
  // Memoized so that the context value stays the same object across polls and resizes, and cards
  // do not render again for nothing. The variant for others' assistants lacks the action that
  // adjusts a plan.
  const cardProps = useMemo(() => {
    const actionsForOthers = { ...actions, onAdjustPlan: undefined };
    return { isReadOnly, isOwn, actions, actionsForOthers, selectedCompanyId };
  }, [isReadOnly, isOwn, actions, selectedCompanyId]);
  const sharedProps = { ...props, isOwn, isPlanning, isNarrow: layout.isNarrow };

  // An assistant's count alone is not enough: the group must also list companies, so the notice
  // does not appear over an empty list.
  const hasVisiblePending = groups.some(
    ({ agent, members }) => agent.pending_approval > 0 && members.length > 0,
  );
  const shownAgents = (data?.agents ?? []).filter(
    ({ agent_id }) => query.agentId === null || agent_id === query.agentId,
  );
  // The assistants' counts include companies on later pages, but also those that a search or filter hides.
  const showsPendingNotice = hasVisiblePending && !isFiltered;
  // With assistants that have 23 and 5 waiting, this is 28 for all and 23 once the first is
  // selected.
  const pendingCount = shownAgents.reduce((sum, { pending_approval }) => sum + pending_approval, 0);
  const showPending = () => {
    showCompanies();
    void board.showPending();
  };
  // Only an explicit false in has_mailbox leads to the mailbox notice, so an unknown state raises
  // none. The chips' container is rendered even without assistants, which keeps its ref available
  // for measuring. The dialogs sit inside the board's provider but outside the measured box.
  return (
    <SharedBoardPropsProvider value={sharedProps}>
      <div ref={layout.box} className={styles.board}>
        {data ? (
          <>
            <OutreachPointsHoldBanner heldSteps={data.heldSteps} pointsBalance={data.pointsBalance} />
            <MailboxNotice
              agents={shownAgents.filter(({ has_mailbox }) => has_mailbox === false)}
              isOwn={isOwn}
              onOpen={(id) => onOpenConfig(id, { focusField: 'email_account' })}
            />
          </>
        ) : null}
        <div ref={chips} className={styles.chips} data-sticky={layout.areChipsSticky || undefined}>
          {data?.agents.length ? (
            <AgentChips agents={data.agents} selectedAgentId={query.agentId} onSelect={onSelectAgentId} />
          ) : null}
        </div>
        {layout.isNarrow && showsPendingNotice ? (
          <PendingBar count={pendingCount} onShow={showPending} />
        ) : null}
        <DailySummary hasVisiblePending={hasVisiblePending} onShowCompanies={showCompanies} />
        {query.agentId === null && showsPendingNotice ? (
          <PendingByAgent
            count={pendingCount}
            groups={groups}
            onSelect={(id) => {
              // Both calls are needed: the first switches to the waiting companies, the second
              // narrows them to the pressed assistant.
              void board.showPending();
              onSelectAgentId(id);
            }}
          />
        ) : null}
        <BoardToolbar ref={toolbar} top={toolbarTop} />
        <SharedCardPropsProvider value={cardProps}>
          <BoardBody
            groups={groups}
            isAnyPlanning={isAnyPlanning}
            stickyTop={toolbarTop + toolbarHeight}
            width={layout.width}
          />
        </SharedCardPropsProvider>
      </div>
      <BoardDialogs />
    </SharedBoardPropsProvider>
  );
}
