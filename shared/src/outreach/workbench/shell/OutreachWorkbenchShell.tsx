import { useEffect, useMemo, useRef, type ReactNode, type RefObject } from 'react';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { useScreenFlag, type ScreenInfo } from '@/design/theme';
import { onReturn } from '@/platform/on-return';
import {
  OutreachConfigSidebar,
  OutreachDashboardV2View,
  OutreachEmailRecordsPanel,
} from '../../shared-parts';
import { useOutreachContext } from '../../store';
import type { OutreachWorkbenchTab } from '../../workbench-url';
import { useIsOwn } from '../board/use-access';
import { isNarrowWindow, isShortWindow, useSize } from '../layout/use-layout-size';
import { scrollerMark } from '../layout/use-kept-position';
import { OutreachWorkbenchView } from '../layout/OutreachWorkbenchView';
import { OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT } from '../model/acquire-prompt';
import styles from './shell.module.css';
import { SideTabs } from './SideTabs';
import { TopBar } from './TopBar';
import { useSidePanels } from './use-panels';
import { useWorkbenchLocation } from './use-location';
import { useTabCounts } from './use-tab-counts';
import { useAssistantChats } from './use-assistant-chats';
import { BackToTop } from './BackToTop';
import { createWorkbenchActions } from './workbench-actions';

const DEFAULT_WIDTH = 1200;
const isTightWindow = (screen: ScreenInfo) => isNarrowWindow(screen) || isShortWindow(screen);

/** The frame of the workbench: top bar, the three main tabs and the side panels. */
export function OutreachWorkbenchShell() {
  const agents = useOutreachContext((state) => state.agents);
  const onToggleAgent = useOutreachContext((state) => state.setAgentScheduleEnabled);
  const frame = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const width = useSize(frame).width || Math.min(DEFAULT_WIDTH, window.innerWidth);
  const isTight = useScreenFlag(isTightWindow);
  const inset = useScreenFlag(isNarrowWindow) ? 8 : 12;

  const panels = useSidePanels(width);
  const { openConfig, confirmUnsaved } = panels;
  const openSideTab =
    panels.open === 'side' ? panels.tabs.find(({ key }) => key === panels.activeKey) : undefined;
  const { location, navigateTo, changeScope } = useWorkbenchLocation(openConfig);
  const { tab, agentId } = location;
  useFocusAfterTabChange(tab, scroller);
  useMissingAgentReset(agentId, changeScope);

  // With all assistants shown, a search for customers uses one of the user's own, as its results belong to him.
  const isOwn = useIsOwn(agents);
  const firstAgent = agents.find(({ id }) => isOwn(id)) ?? agents[0];
  const chats = useAssistantChats(agents.find(({ id }) => id === agentId) ?? firstAgent, panels);
  const { openChat, startAcquire, acquireBusy } = chats;
  const tabCounts = useTabCounts(tab === 'workbench');
  const actions = createWorkbenchActions({ agents, agentId, navigateTo, panels, chats });

  const agentIds = useMemo(() => (agentId === null ? [] : [agentId]), [agentId]);
  const sharedResultProps = {
    agentIds,
    onAgentIdsChange: ([id, ...others]: number[]) =>
      changeScope({ agentId: id && !others.length ? id : null }),
    onOpenProspectDetail: (companyId: number, name: string, companyAgentId?: number | null) =>
      actions.openProspect({ company_basic_id: companyId, display_name: name }, companyAgentId ?? agentId),
    onBackToWorkbench: () => changeScope({ tab: 'workbench' }),
  };
  const body: Record<typeof tab, ReactNode> = {
    workbench: (
      <OutreachWorkbenchView
        key={location.boardKey}
        selectedAgentId={agentId}
        onSelectAgentId={(id) => changeScope({ agentId: id })}
        agents={agents}
        selectedCompanyId={openSideTab?.kind === 'prospect' ? openSideTab.member.company_basic_id : null}
        initialFilter={location.filter}
        onFilterChange={() => {
          // Otherwise the filter of the link would replace the user's when he returns to this address.
          if (location.filter) navigateTo({ tab, agentId });
        }}
        onOpenConfig={openConfig}
        onToggleAgent={onToggleAgent}
        onOpenEmailSummaryRecords={(range, summaryAgentId) =>
          navigateTo({
            tab: 'email_records',
            agentId: summaryAgentId ?? agentId,
            period: range ? 'custom' : undefined,
            ...range,
          })
        }
        onOpenEmailRecords={actions.openRecords}
        onOpenProspectDetail={actions.openProspect}
        onAdjustPlan={actions.adjustPlan}
        onStartAcquire={(prompt) => startAcquire(prompt, { autoSend: true })}
        acquireBusy={acquireBusy}
        onSummaryAgentsChange={tabCounts.setAgents}
        onUnreadReplyCountChange={tabCounts.reportUnread}
      />
    ),
    dashboard: (
      <OutreachDashboardV2View
        {...sharedResultProps}
        onDrill={actions.openFigure}
        onScrollToY={(top) => scroller.current?.scrollTo({ top: Math.max(0, top), behavior: 'smooth' })}
      />
    ),
    email_records: (
      <OutreachEmailRecordsPanel
        {...sharedResultProps}
        entry={location.records}
        onUnreadReplyCountChange={tabCounts.reportUnread}
      />
    ),
  };
  return (
    <div ref={frame} className={styles.frame} style={{ padding: inset }}>
      <section className={styles.card} aria-label="智能触达">
        <TopBar
          width={width - 2 * inset}
          isTight={isTight}
          agents={agents}
          selectedAgentId={agentId}
          tab={tab}
          onTabChange={(next) => changeScope({ tab: next })}
          summaryAgents={tabCounts.agents}
          unreadReplyCount={tabCounts.unread}
          onOpenChat={(target) => confirmUnsaved(() => openChat(target, 'assistant'))}
          backToTop={tab === 'workbench' ? <BackToTop scroller={scroller} /> : null}
        />
        <div
          key={tab}
          ref={scroller}
          className={styles.body}
          tabIndex={-1}
          data-sw-ring="none"
          data-fixed={tab === 'email_records' || undefined}
          {...scrollerMark}
        >
          <div className={styles.column}>
            <ContentErrorBoundary fills resetKey={tab} text="这里的内容无法显示">
              {body[tab]}
            </ContentErrorBoundary>
          </div>
        </div>
      </section>
      <OutreachConfigSidebar
        open={panels.open === 'config'}
        agentId={panels.config?.agentId ?? null}
        focusField={panels.config?.focusField ?? null}
        focusNonce={panels.config?.nonce ?? 0}
        onClose={panels.close}
        onOpenAssistant={(id) =>
          confirmUnsaved(() =>
            openChat(
              agents.find((one) => one.id === id),
              'assistant',
            ),
          )
        }
        onGoAcquire={() => startAcquire(OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT)}
        containerWidth={width}
        overlay
        overlayInset={inset}
      />
      <SideTabs
        panels={panels}
        containerWidth={width}
        inset={inset}
        onOpenEmailRecords={actions.openRecords}
      />
      <ConfirmDialog
        visible={panels.discard.visible}
        title="有未保存的修改"
        description="当前触达配置尚未保存，确定放弃修改并继续操作吗？"
        confirmText="放弃修改"
        cancelText="继续编辑"
        onClose={panels.discard.onKeep}
        onConfirm={panels.discard.onDiscard}
      />
    </div>
  );
}

/**
 * Moves the focus to the content of a new tab if the pressed element, such as a figure, has disappeared with the old one. Otherwise
 * the keyboard would continue at the top bar.
 */
function useFocusAfterTabChange(tab: OutreachWorkbenchTab, content: RefObject<HTMLElement | null>): void {
  const lastTab = useRef(tab);
  useEffect(() => {
    if (lastTab.current === tab) return;
    lastTab.current = tab;
    if (document.activeElement === document.body) content.current?.focus({ preventScroll: true });
  }, [tab, content]);
}

/** Selects all assistants if the selected one does not exist. */
function useMissingAgentReset(agentId: number | null, changeScope: (scope: { agentId: null }) => void): void {
  const refreshAgents = useOutreachContext((state) => state.refreshAgentsInBackground);
  const isMissing = useOutreachContext(
    ({ agents, agentsLoaded, isLoadingAgents }) =>
      agentId !== null && agentsLoaded && !isLoadingAgents && !agents.some(({ id }) => id === agentId),
  );
  useEffect(() => {
    if (!isMissing) return;
    let isCurrent = true;
    // A link may point to an assistant created elsewhere since the list was loaded.
    const check = async () => {
      const isRefreshed = await refreshAgents();
      if (isCurrent && isRefreshed) changeScope({ agentId: null });
    };
    void check();
    const stopChecking = onReturn(() => void check());
    return () => {
      isCurrent = false;
      stopChecking();
    };
  }, [isMissing, refreshAgents, changeScope]);
}
