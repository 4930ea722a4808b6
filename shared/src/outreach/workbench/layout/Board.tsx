import { useEffect, useMemo, useRef } from 'react';
import { useCreditStore } from '@/credit/store';
import { useBoard, useBoardState } from '../board/board-context';
import { arrangeGroups } from '../board/groups';
import type { OutreachWorkbenchViewProps } from '../board/props';
import { useIsOwn } from '../board/use-access';
import { usePolling } from '../board/use-polling';
import { OutreachPointsHoldBanner } from '../furniture/OutreachPointsHoldBanner';
import { AgentChips } from './AgentChips';
import styles from './board.module.css';
import { BoardBody } from './BoardBody';
import { BoardDialogs } from './BoardDialogs';
import { DailySummary } from './DailySummary';
import { BoardPlaceProvider, CardPlaceProvider, type CardPlace } from './places';
import { MailboxNotice, PendingBar, PendingSplit } from './Notices';
import { BoardToolbar } from './BoardToolbar';
import { useBoardLayout, useSize } from './use-layout-size';
import { usePlanning } from './use-planning';

type BoardProps = OutreachWorkbenchViewProps & Pick<CardPlace, 'isReadOnly' | 'actions'>;

/** Everything on the board, from top to bottom. */
export function Board(props: BoardProps) {
  const { agents, isReadOnly, actions, selectedCompanyId = null, onSelectAgentId, onOpenConfig } = props;
  const board = useBoard();
  const data = useBoardState((state) => state.data);
  const query = useBoardState((state) => state.query);
  const pages = useBoardState((state) => state.pages);
  const heldOrder = useBoardState((state) => state.heldOrder);
  const { isPlanning, hasPoolFillRunning, everyMs } = usePlanning(agents, isReadOnly);
  usePolling(everyMs, agents.length > 0);
  const credit = useCreditStore();
  const balance = data?.pointsBalance ?? null;
  useEffect(() => {
    // Mails are sent, and paid for, while nobody presses anything.
    const { credit: known, creditLoaded, refreshCredit } = credit.getState();
    if (balance !== null && creditLoaded && balance !== known) void refreshCredit();
  }, [credit, balance]);

  const layout = useBoardLayout();
  const chips = useRef<HTMLDivElement>(null);
  const toolbar = useRef<HTMLDivElement>(null);
  const chipsHeight = useSize(chips).height;
  const toolbarHeight = useSize(toolbar).height;
  const toolbarTop = layout.isSticky ? chipsHeight : 0;

  // Where the companies stand below the screen, who asks for some of them would see no change.
  const showCompanies = () => {
    if (layout.isNarrow) toolbar.current?.scrollIntoView({ behavior: 'smooth' });
  };
  const isAsked = layout.isNarrow && data !== null && Boolean(props.initialFilter);
  useEffect(() => {
    if (isAsked) toolbar.current?.scrollIntoView();
  }, [isAsked]);

  const isOwn = useIsOwn(agents);
  const cards = useMemo(() => {
    const { onAdjustPlan: _, ...actionsForOthers } = actions;
    return { isReadOnly, isOwn, actions, actionsForOthers, selectedCompanyId };
  }, [isReadOnly, isOwn, actions, selectedCompanyId]);
  const place = { ...props, isOwn, isPlanning, isNarrow: layout.isNarrow };

  const groups = useMemo(
    () => (data ? arrangeGroups(data, query, pages, heldOrder) : []),
    [data, query, pages, heldOrder],
  );
  const shownPending = groups.reduce(
    (sum, { agent, members }) => sum + Math.min(agent.pending_approval, members.length),
    0,
  );
  const inScope = (data?.agents ?? []).filter(
    ({ agent_id }) => query.agentId === null || agent_id === query.agentId,
  );
  // The board holds only the first of them; said is how many wait, as on its tab.
  const pending = inScope.reduce((sum, { pending_approval }) => sum + pending_approval, 0);
  return (
    <BoardPlaceProvider value={place}>
      <div ref={layout.box} className={styles.board}>
        {data ? (
          <>
            <OutreachPointsHoldBanner heldSteps={data.heldSteps} pointsBalance={data.pointsBalance} />
            <MailboxNotice
              agents={inScope.filter(({ has_mailbox }) => has_mailbox === false)}
              isOwn={isOwn}
              onOpen={onOpenConfig && ((id) => onOpenConfig(id, { focusField: 'email_account' }))}
            />
          </>
        ) : null}
        <div ref={chips} className={styles.chips} data-sticky={layout.isSticky || undefined}>
          {data?.agents.length ? (
            <AgentChips agents={data.agents} selectedAgentId={query.agentId} onSelect={onSelectAgentId} />
          ) : null}
        </div>
        {layout.isNarrow && shownPending ? (
          <PendingBar
            count={pending}
            onShow={() => {
              showCompanies();
              if (query.filter.poolStatuses.join() !== 'pending_approval') void board.showPending();
            }}
          />
        ) : null}
        <DailySummary shownPending={shownPending} onShowCompanies={showCompanies} />
        {query.agentId === null && shownPending ? (
          <PendingSplit count={pending} groups={groups} onSelect={onSelectAgentId} />
        ) : null}
        <BoardToolbar ref={toolbar} top={toolbarTop} />
        <CardPlaceProvider value={cards}>
          <BoardBody
            groups={groups}
            isAnyPlanning={hasPoolFillRunning}
            stickyTop={toolbarTop + toolbarHeight}
            width={layout.width}
          />
        </CardPlaceProvider>
      </div>
      <BoardDialogs />
    </BoardPlaceProvider>
  );
}
