import { useEffect, useMemo, useRef } from 'react';
import { useCreditStore } from '@/credit/store';
import { useBoard, useBoardState } from '../board/board-context';
import { arrangeGroups } from '../board/groups';
import type { OutreachWorkbenchViewProps } from '../board/props';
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

export function Board(props: BoardProps) {
  const { agents, isReadOnly, actions, selectedCompanyId, onSelectAgentId, onOpenConfig } = props;
  const board = useBoard();
  const data = useBoardState((state) => state.data);
  const query = useBoardState((state) => state.query);
  // While a search loads, the list still shows the companies of the previous query.
  const listQuery = useBoardState((state) => (state.previousView ?? state).query);
  const pages = useBoardState((state) => (state.previousView ?? state).pages);
  const frozenOrder = useBoardState((state) => state.frozenOrder);
  const { isPlanning, hasPoolFillRunning, pollIntervalMs } = usePlanning(agents, isReadOnly);
  usePolling(pollIntervalMs, agents.length > 0);
  const credit = useCreditStore();
  const balance = data?.pointsBalance ?? null;
  useEffect(() => {
    // Scheduled mails use up points while the user does nothing.
    const { credit: displayedBalance, creditLoaded, refreshCredit } = credit.getState();
    if (balance !== null && creditLoaded && balance !== displayedBalance) void refreshCredit();
  }, [credit, balance]);

  const layout = useBoardLayout();
  const chips = useRef<HTMLDivElement>(null);
  const toolbar = useRef<HTMLDivElement>(null);
  const chipsHeight = useSize(chips).height;
  const toolbarHeight = useSize(toolbar).height;
  const toolbarTop = layout.areChipsSticky ? chipsHeight : 0;

  // On narrow boards the companies are below the fold, so a new filter would have no visible effect.
  const showCompanies = () => {
    if (layout.isNarrow) toolbar.current?.scrollIntoView({ behavior: 'smooth' });
  };
  const opensFromLink = layout.isNarrow && data !== null && Boolean(props.initialFilter);
  useEffect(() => {
    if (opensFromLink) toolbar.current?.scrollIntoView();
  }, [opensFromLink]);

  const isOwn = useIsOwn(agents);
  const cardProps = useMemo(() => {
    const actionsForOthers = { ...actions, onAdjustPlan: undefined };
    return { isReadOnly, isOwn, actions, actionsForOthers, selectedCompanyId };
  }, [isReadOnly, isOwn, actions, selectedCompanyId]);
  const sharedProps = { ...props, isOwn, isPlanning, isNarrow: layout.isNarrow };

  const groups = useMemo(
    () => (data ? arrangeGroups(data, listQuery, pages, frozenOrder) : []),
    [data, listQuery, pages, frozenOrder],
  );
  const hasVisiblePending = groups.some(
    ({ agent, members }) => agent.pending_approval > 0 && members.length > 0,
  );
  const inScope = (data?.agents ?? []).filter(
    ({ agent_id }) => query.agentId === null || agent_id === query.agentId,
  );
  // The board holds only the first companies; the notice shows the total, as the tab does.
  const pending = inScope.reduce((sum, { pending_approval }) => sum + pending_approval, 0);
  return (
    <SharedBoardPropsProvider value={sharedProps}>
      <div ref={layout.box} className={styles.board}>
        {data ? (
          <>
            <OutreachPointsHoldBanner heldSteps={data.heldSteps} pointsBalance={data.pointsBalance} />
            <MailboxNotice
              agents={inScope.filter(({ has_mailbox }) => has_mailbox === false)}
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
        {layout.isNarrow && hasVisiblePending ? (
          <PendingBar
            count={pending}
            onShow={() => {
              showCompanies();
              if (query.filter.poolStatuses.join() !== 'pending_approval') void board.showPending();
            }}
          />
        ) : null}
        <DailySummary hasVisiblePending={hasVisiblePending} onShowCompanies={showCompanies} />
        {query.agentId === null && hasVisiblePending ? (
          <PendingByAgent count={pending} groups={groups} onSelect={onSelectAgentId} />
        ) : null}
        <BoardToolbar ref={toolbar} top={toolbarTop} />
        <SharedCardPropsProvider value={cardProps}>
          <BoardBody
            groups={groups}
            isAnyPlanning={hasPoolFillRunning}
            stickyTop={toolbarTop + toolbarHeight}
            width={layout.width}
          />
        </SharedCardPropsProvider>
      </div>
      <BoardDialogs />
    </SharedBoardPropsProvider>
  );
}
