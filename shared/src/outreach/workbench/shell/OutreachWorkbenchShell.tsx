import { useEffect, useMemo, useRef, type ReactNode } from 'react';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import type { OutreachPoolMember } from '../../model/member';
import {
  OutreachConfigSidebar,
  OutreachDashboardV2View,
  OutreachEmailRecordsPanel,
} from '../../shared-parts';
import { useOutreachContext } from '../../store';
import { isOutreachWorkbenchTab, recordsOfFigure } from '../../workbench-url';
import { useIsOwn, useIsReadOnly } from '../board/use-access';
import { isNarrowWindow, isShortWindow, useSize } from '../layout/use-layout-size';
import { SCROLLER } from '../layout/use-list-freeze';
import { OutreachWorkbenchView } from '../layout/OutreachWorkbenchView';
import { OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT } from '../model/acquire-prompt';
import styles from './shell.module.css';
import { SideTabs } from './SideTabs';
import { companyOfTab, prospectTab } from './tab-of';
import { hasRoomInHead, TopBar } from './TopBar';
import { useSidePanels } from './use-panels';
import { useWorkbenchPlace } from './use-place';
import { useSummary } from './use-summary';
import { useTalks } from './use-talks';
import { WayUp } from './WayUp';

const UNTIL_MEASURED = 1200;
const isTightWindow = (screen: Parameters<typeof isNarrowWindow>[0]) =>
  isNarrowWindow(screen) || isShortWindow(screen);

/** The frame of outreach: three views of the assistants' work, and what stands beside them. */
export function OutreachWorkbenchShell() {
  const agents = useOutreachContext((state) => state.agents);
  const isListKnown = useOutreachContext((state) => state.agentsLoaded && !state.isLoadingAgents);
  const renewAgents = useOutreachContext((state) => state.renewAgents);
  const onToggleAgent = useOutreachContext((state) => state.setAgentScheduleEnabled);
  const isReadOnly = useIsReadOnly(agents);
  const frame = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const width = useSize(frame).width || Math.min(UNTIL_MEASURED, window.innerWidth);
  const isTight = useScreenFlag(isTightWindow);
  const inset = useScreenFlag(isNarrowWindow) ? 8 : 12;

  const panels = useSidePanels(width);
  const { openConfig, showTab, unlessUnsaved } = panels;
  const { place, go, show } = useWorkbenchPlace(openConfig);
  const { tab, agentId } = place;
  const agent = agents.find(({ id }) => id === agentId);
  const isOwn = useIsOwn(agents);
  const firstAgent = agents.find(({ id }) => isOwn(id)) ?? agents[0];
  const { openTalk, write, startAcquire, acquireBusy } = useTalks(agent ?? firstAgent, panels);

  const summary = useSummary(tab === 'workbench');
  const isUnknown = agentId !== null && isListKnown && !agent;
  useEffect(() => {
    if (!isUnknown) return;
    let isCurrent = true;
    // A message can lead to an assistant that was made elsewhere since the list was read.
    void renewAgents().then(() => {
      if (isCurrent) show({ agentId: null });
    });
    return () => void (isCurrent = false);
  }, [isUnknown, renewAgents, show]);

  const chooseTab = (next: string) => {
    if (isOutreachWorkbenchTab(next)) show({ tab: next });
  };
  const openProspect = (
    member: OutreachPoolMember,
    ofAgent: number | null,
    more: Parameters<typeof prospectTab>[2] = {},
  ) => unlessUnsaved(() => showTab(prospectTab(member, ofAgent, more), { anew: Boolean(more.tab) }));
  const openRecords = (companyBasicId: number, recordId: number | null, ofAgent: number) => {
    showGlobalToast(recordId ? '已定位到该封发信记录' : '已切换为查看该客户的发信记录', 'info');
    // The company may stand beside the board of another assistant, which has not written to it.
    const whose = agentId === null ? null : ofAgent || agentId;
    go({ tab: 'email_records', agentId: whose, companyBasicId, recordId: recordId ?? undefined });
  };
  const adjustPlan = (ofAgent: number, members: readonly OutreachPoolMember[], preset?: string) => {
    const [only, ...others] = members;
    const subject = others.length ? '以上公司' : '该公司';
    const message = preset ?? `帮我对${subject}的触达计划进行以下修改： `;
    if (only && !others.length)
      openProspect(only, ofAgent, { tab: 'revise', preset: { message, key: Date.now() } });
    else if (only)
      unlessUnsaved(() => {
        openTalk(agents.find(({ id }) => id === ofAgent) ?? agents[0], 'assistant', { isNew: true });
        write(-1, message);
      });
  };
  const drill = (figure: OutreachDashboardDrill) => {
    if (figure.tab === 'email_records') go(recordsOfFigure(figure, agentId));
    else if (figure.tab === 'prospect_pool')
      go({ agentId, poolStatus: figure.pool_status, adviceStates: figure.advice_states });
    else showGlobalToast('已为你更新当前看板筛选视角', 'warning');
  };
  const results = {
    agentIds: useMemo(() => (agentId === null ? [] : [agentId]), [agentId]),
    onAgentIdsChange: ([id, ...others]: number[]) => show({ agentId: id && !others.length ? id : null }),
    onOpenProspectDetail: (companyId: number, name: string, ofAgent?: number | null) =>
      openProspect({ company_basic_id: companyId, display_name: name }, ofAgent ?? agentId),
    onBackToWorkbench: () => show({ tab: 'workbench' }),
  };

  const body: Record<typeof tab, ReactNode> = {
    workbench: (
      <OutreachWorkbenchView
        key={place.boardKey}
        selectedAgentId={agentId}
        onSelectAgentId={(id) => show({ agentId: id })}
        agents={agents}
        selectedCompanyId={panels.open === 'side' ? companyOfTab(panels.activeKey) : null}
        initialFilter={place.filter}
        onOpenConfig={openConfig}
        onToggleAgent={onToggleAgent}
        onOpenEmailSummaryRecords={(range, ofAgent) =>
          go({
            tab: 'email_records',
            agentId: ofAgent ?? agentId,
            ...(range ? { period: 'custom', ...range } : {}),
          })
        }
        onOpenEmailRecords={openRecords}
        onOpenProspectDetail={openProspect}
        onAdjustPlan={adjustPlan}
        onStartAcquire={startAcquire}
        acquireBusy={acquireBusy}
        onSummaryAgentsChange={summary.setAgents}
        onUnreadReplyCountChange={summary.setUnread}
      />
    ),
    dashboard: (
      <OutreachDashboardV2View
        {...results}
        onDrill={drill}
        onScrollToY={(top) => scroller.current?.scrollTo({ top: Math.max(0, top), behavior: 'smooth' })}
      />
    ),
    email_records: (
      <OutreachEmailRecordsPanel
        {...results}
        entry={place.records}
        onUnreadReplyCountChange={summary.setUnread}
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
          onTabChange={chooseTab}
          summaryAgents={summary.agents}
          unreadReplyCount={summary.unread}
          onAsk={(whom) => unlessUnsaved(() => openTalk(whom, 'assistant'))}
        />
        <div
          key={tab}
          ref={scroller}
          className={styles.body}
          data-fixed={tab === 'email_records' || undefined}
          {...{ [SCROLLER]: '' }}
        >
          <div className={styles.column}>
            <ContentErrorBoundary fills about={tab} text="这里的内容无法显示">
              {body[tab]}
            </ContentErrorBoundary>
          </div>
        </div>
        {tab === 'workbench' ? (
          <WayUp scroller={scroller} isInHead={hasRoomInHead(width - 2 * inset)} />
        ) : null}
      </section>
      <OutreachConfigSidebar
        open={panels.open === 'config'}
        agentId={panels.config?.agentId ?? null}
        focusField={panels.config?.focusField ?? null}
        focusNonce={panels.config?.nonce ?? 0}
        onClose={panels.close}
        onOpenAssistant={(id) =>
          unlessUnsaved(() =>
            openTalk(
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
        isReadOnly={isReadOnly}
        onOpenEmailRecords={openRecords}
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
