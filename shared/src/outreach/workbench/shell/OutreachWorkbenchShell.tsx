import { useEffect, useMemo, useRef, type ReactNode } from 'react';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { showGlobalToast, useScreenFlag, type ScreenInfo } from '@/design/theme';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import type { OutreachPoolMember } from '../../model/member';
import {
  OutreachConfigSidebar,
  OutreachDashboardV2View,
  OutreachEmailRecordsPanel,
} from '../../shared-parts';
import { useOutreachContext } from '../../store';
import { isOutreachWorkbenchTab, buildRecordsDrillAddress } from '../../workbench-url';
import { useIsOwn } from '../board/use-access';
import { isNarrowWindow, isShortWindow, useSize } from '../layout/use-layout-size';
import { SCROLLER } from '../layout/use-list-freeze';
import { OutreachWorkbenchView } from '../layout/OutreachWorkbenchView';
import { OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT } from '../model/acquire-prompt';
import styles from './shell.module.css';
import { SideTabs } from './SideTabs';
import { companyIdOfTab, prospectTab, type ProspectTabOptions } from './create-side-tab';
import { hasRoomForBackToTop, TopBar } from './TopBar';
import { useSidePanels } from './use-panels';
import { useWorkbenchLocation } from './use-location';
import { useTabCounts } from './use-tab-counts';
import { useAssistantChats } from './use-assistant-chats';
import { BackToTop } from './BackToTop';

const DEFAULT_WIDTH = 1200;
const isTightWindow = (screen: ScreenInfo) => isNarrowWindow(screen) || isShortWindow(screen);

/** The frame of the workbench: top bar, the three main tabs and the side panels. */
export function OutreachWorkbenchShell() {
  const agents = useOutreachContext((state) => state.agents);
  const isListKnown = useOutreachContext((state) => state.agentsLoaded && !state.isLoadingAgents);
  const refreshAgentsInBackground = useOutreachContext((state) => state.refreshAgentsInBackground);
  const onToggleAgent = useOutreachContext((state) => state.setAgentScheduleEnabled);
  const frame = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const width = useSize(frame).width || Math.min(DEFAULT_WIDTH, window.innerWidth);
  const isTight = useScreenFlag(isTightWindow);
  const inset = useScreenFlag(isNarrowWindow) ? 8 : 12;

  const panels = useSidePanels(width);
  const { openConfig, showTab, confirmUnsaved } = panels;
  const { location, navigateTo, changeScope } = useWorkbenchLocation(openConfig);
  const { tab, agentId } = location;
  // A clicked figure disappears with its tab and loses the focus, which "新建触达助手" above would get.
  const lastTab = useRef(tab);
  useEffect(() => {
    if (lastTab.current === tab) return;
    lastTab.current = tab;
    if (document.activeElement === document.body) scroller.current?.focus({ preventScroll: true });
  }, [tab]);
  const agent = agents.find(({ id }) => id === agentId);
  const isOwn = useIsOwn(agents);
  const firstAgent = agents.find(({ id }) => isOwn(id)) ?? agents[0];
  const { openChat, fillComposer, startAcquire, acquireBusy } = useAssistantChats(
    agent ?? firstAgent,
    panels,
  );

  const summary = useTabCounts(tab === 'workbench');
  const isMissingAgent = agentId !== null && isListKnown && !agent;
  useEffect(() => {
    if (!isMissingAgent) return;
    let isCurrent = true;
    // A link may point to an assistant created elsewhere since the list was loaded.
    void refreshAgentsInBackground().then(() => {
      if (isCurrent) changeScope({ agentId: null });
    });
    return () => void (isCurrent = false);
  }, [isMissingAgent, refreshAgentsInBackground, changeScope]);

  const changeTab = (next: string) => {
    if (isOutreachWorkbenchTab(next)) changeScope({ tab: next });
  };
  const openProspect = (
    member: OutreachPoolMember,
    companyAgentId: number | null,
    more: ProspectTabOptions = {},
  ) =>
    confirmUnsaved(() => showTab(prospectTab(member, companyAgentId, more), { replace: Boolean(more.tab) }));
  const openRecords = (companyBasicId: number, recordId: number | null, companyAgentId: number) => {
    // The company's panel would cover the mails.
    panels.close();
    showGlobalToast(recordId ? '已定位到该封发信记录' : '已切换为查看该客户的发信记录', 'info');
    // The board may belong to another assistant than the one that wrote to the company.
    const recordsAgentId = agentId === null ? null : companyAgentId || agentId;
    navigateTo({
      tab: 'email_records',
      agentId: recordsAgentId,
      companyBasicId,
      recordId: recordId ?? undefined,
    });
  };
  /** Opens the chat about one company's plan; for several companies, a new chat with the assistant. */
  const adjustPlan = (companyAgentId: number, members: readonly OutreachPoolMember[], preset?: string) => {
    const [company, ...others] = members;
    if (!company) return;
    if (!others.length) {
      const message = preset ?? '帮我对该公司的触达计划进行以下修改： ';
      openProspect(company, companyAgentId, { tab: 'revise', preset: { message, key: Date.now() } });
      return;
    }
    confirmUnsaved(() => {
      openChat(agents.find(({ id }) => id === companyAgentId) ?? agents[0], 'assistant', { isNew: true });
      fillComposer(NEW_CHAT_ID, preset ?? '帮我对以上公司的触达计划进行以下修改： ');
    });
  };
  const openFigure = (figure: OutreachDashboardDrill) => {
    if (figure.tab === 'email_records') navigateTo(buildRecordsDrillAddress(figure, agentId));
    else if (figure.tab === 'prospect_pool')
      navigateTo({ agentId, poolStatus: figure.pool_status, adviceStates: figure.advice_states });
    else showGlobalToast('已为你更新当前看板筛选视角', 'warning');
  };
  const sharedResultProps = {
    agentIds: useMemo(() => (agentId === null ? [] : [agentId]), [agentId]),
    onAgentIdsChange: ([id, ...others]: number[]) =>
      changeScope({ agentId: id && !others.length ? id : null }),
    onOpenProspectDetail: (companyId: number, name: string, companyAgentId?: number | null) =>
      openProspect({ company_basic_id: companyId, display_name: name }, companyAgentId ?? agentId),
    onBackToWorkbench: () => changeScope({ tab: 'workbench' }),
  };

  const body: Record<typeof tab, ReactNode> = {
    workbench: (
      <OutreachWorkbenchView
        key={location.boardKey}
        selectedAgentId={agentId}
        onSelectAgentId={(id) => changeScope({ agentId: id })}
        agents={agents}
        selectedCompanyId={panels.open === 'side' ? companyIdOfTab(panels.activeKey) : null}
        initialFilter={location.filter}
        onOpenConfig={openConfig}
        onToggleAgent={onToggleAgent}
        onOpenEmailSummaryRecords={(range, companyAgentId) =>
          navigateTo({
            tab: 'email_records',
            agentId: companyAgentId ?? agentId,
            period: range ? 'custom' : undefined,
            ...range,
          })
        }
        onOpenEmailRecords={openRecords}
        onOpenProspectDetail={openProspect}
        onAdjustPlan={adjustPlan}
        onStartAcquire={(prompt) => startAcquire(prompt, { autoSend: true })}
        acquireBusy={acquireBusy}
        onSummaryAgentsChange={summary.setAgents}
        onUnreadReplyCountChange={summary.reportUnread}
      />
    ),
    dashboard: (
      <OutreachDashboardV2View
        {...sharedResultProps}
        onDrill={openFigure}
        onScrollToY={(top) => scroller.current?.scrollTo({ top: Math.max(0, top), behavior: 'smooth' })}
      />
    ),
    email_records: (
      <OutreachEmailRecordsPanel
        {...sharedResultProps}
        entry={location.records}
        onUnreadReplyCountChange={summary.reportUnread}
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
          onTabChange={changeTab}
          summaryAgents={summary.agents}
          unreadReplyCount={summary.unread}
          onOpenChat={(target) => confirmUnsaved(() => openChat(target, 'assistant'))}
        />
        <div
          key={tab}
          ref={scroller}
          className={styles.body}
          tabIndex={-1}
          data-sw-ring="none"
          data-fixed={tab === 'email_records' || undefined}
          {...{ [SCROLLER]: '' }}
        >
          <div className={styles.column}>
            <ContentErrorBoundary fills resetKey={tab} text="这里的内容无法显示">
              {body[tab]}
            </ContentErrorBoundary>
          </div>
        </div>
        {tab === 'workbench' ? (
          <BackToTop scroller={scroller} isInHead={hasRoomForBackToTop(width - 2 * inset)} />
        ) : null}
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
      <SideTabs panels={panels} containerWidth={width} inset={inset} onOpenEmailRecords={openRecords} />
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
