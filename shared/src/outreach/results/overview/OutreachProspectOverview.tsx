import { useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { useOnReturn } from '@/platform/use-on-return';
import { CompanyBasicDetail } from '@/prospects/shared-parts';
import { useOutreachV2Features } from '../../state/features';
import { useOutreachContext } from '../../store';
import { useIsReadOnly } from '../../workbench/board/use-access';
import { poolCompanyName } from '../../workbench/model/pool-status';
import { resolveStepRevisePreset } from '../../workbench/model/step-facts';
import type { OutreachProspectOverviewProps } from '../../workbench/shell/props';
import type { RevisionPreset } from '../../workbench/shell/side-tab';
import { OutreachProspectAnalysisTab } from './OutreachProspectAnalysisTab';
import type { OutreachOverviewAction, OutreachPoolMemberDetail } from './data';
import { toCompany } from './facts';
import { OverviewHeader, resolveStatusLabel } from './OverviewHeader';
import { loadOverviewDetail } from './load-detail';
import { navigateToRecords } from './navigate-to-records';
import { OverviewTab } from './OverviewTab';
import styles from './prospect.module.css';
import { markStepSent } from './resend';
import { NoPlanNotice, OutreachProspectRevisionTab } from './RevisionTab';
import { OutreachProspectTabBar, resolveInitialTab, type ProspectTabKey } from './OutreachProspectTabBar';
import { useReloadAfterRevision } from './use-reload-after-revision';
import { useResend } from './use-resend';
import { useTakeover } from './use-takeover';

/** The details of one company in a pool: progress, profile, analyses and the chat that changes its plan. */
export function OutreachProspectOverview(props: OutreachProspectOverviewProps) {
  const { agentId: initialAgentId, member: listedMember, onOpenEmailRecords } = props;
  const toast = useToast();
  const agents = useOutreachContext((state) => state.agents);
  const isReadOnly = useIsReadOnly(agents);
  const { emailRecordsEnabled } = useOutreachV2Features();
  const companyId = listedMember.company_basic_id;
  const reading = useReading(['company of a pool', initialAgentId, companyId], () =>
    loadOverviewDetail(initialAgentId, listedMember),
  );
  const { isLoading, failure, retry, change } = reading;
  const data = loadedData(reading);
  useOnReturn(retry);
  const member: OutreachPoolMemberDetail = data?.member ?? listedMember;
  const agentId = data?.agentId ?? initialAgentId;
  const readOnly = agentId !== null && isReadOnly(agentId);
  const isInPool = member.in_pool !== false;
  const canRevise = !readOnly && isInPool && agentId !== null;
  // While the user has something to decide about the company, it is not shown as gone.
  const hasLeft = !isInPool && !member.has_pending_review;

  const [tab, setTab] = useState<ProspectTabKey>(() => resolveInitialTab(props.initialTab, readOnly));
  const [preset, setPreset] = useState<RevisionPreset | undefined>(props.initialRevisionPreset);
  const reload = () => void retry();
  const watchRevisionChat = useReloadAfterRevision(reload);
  const resending = useResend(agentId, companyId, {
    onSent: (stepKey) => {
      change((detail) => markStepSent(detail, stepKey));
      reload();
    },
    onOutdated: reload,
  });
  const takeover = useTakeover(agentId, member, reload);

  const changeTab = (next: ProspectTabKey) => {
    // The chat may have changed the plan.
    if (tab === 'revise' && next !== 'revise') reload();
    setTab(next);
  };
  /** Opens the chat that changes the plan, with a message about this step. */
  const reviseStep = (action: OutreachOverviewAction) => {
    const title = action.title?.trim() || action.action_label?.trim();
    setPreset({ message: resolveStepRevisePreset(action, title), key: Date.now() });
    setTab('revise');
  };
  const openRecords = (recordId: number | null) =>
    onOpenEmailRecords
      ? onOpenEmailRecords(companyId, recordId)
      : navigateToRecords(agentId, companyId, recordId);
  const copyEmail = async (address: string) => {
    if (await copyTextCrossPlatform(address)) toast.success('已复制客户邮箱');
    else toast.error('复制失败，请手动复制');
  };

  const renderRevisionTab = () => {
    if (canRevise)
      return (
        <OutreachProspectRevisionTab
          agentId={agentId}
          companyBasicId={companyId}
          companyName={poolCompanyName(member)}
          preset={preset}
          onChatOpened={watchRevisionChat}
        />
      );
    if (isLoading) return <LoadingIndicator />;
    return data ? <NoPlanNotice /> : <LoadFailure fills text="触达进展加载失败" onRetry={retry} />;
  };
  const renderContent = () => {
    if (tab === 'basic') return <CompanyBasicDetail company={toCompany(member)} embedded hideAiAnalysis />;
    if (tab === 'analysis') return <OutreachProspectAnalysisTab companyBasicId={companyId} />;
    if (!data) return null;
    return (
      <>
        {hasLeft ? (
          <p className={styles.left}>
            该潜客已退出自动触达池（当前状态：{resolveStatusLabel(member)}
            ），仍可正常查看历史触达进展、联系人与基本档案。
          </p>
        ) : null}
        <OverviewTab
          member={member}
          canRevise={canRevise}
          resendingStepKey={resending.stepKey}
          onRevise={() => setTab('revise')}
          onEdit={canRevise ? reviseStep : undefined}
          onResend={readOnly ? undefined : resending.openDialog}
          onTakeover={readOnly ? undefined : takeover.open}
          onCopyEmail={(address) => void copyEmail(address)}
          onOpenEmailRecords={emailRecordsEnabled ? openRecords : undefined}
        />
      </>
    );
  };

  return (
    <div className={styles.prospect}>
      <OverviewHeader member={member} />
      <OutreachProspectTabBar activeKey={tab} onActiveKeyChange={changeTab} readOnly={readOnly} />
      {tab === 'revise' ? (
        renderRevisionTab()
      ) : (
        <div className={styles.body} data-tab={tab}>
          {isLoading ? <LoadingIndicator /> : null}
          {failure ? <LoadFailure text="触达进展加载失败" onRetry={retry} /> : null}
          {renderContent()}
        </div>
      )}
      {resending.dialog}
      {takeover.dialog}
    </div>
  );
}

const LoadingIndicator = () => (
  <div className={styles.loading} role="status" aria-label="加载中...">
    <Spinner size={24} />
  </div>
);
