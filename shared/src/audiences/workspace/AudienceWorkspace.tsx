import { Info, X } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { Button, IconButton } from '@/design/controls/button';
import { useToast } from '@/design/theme';
import { useCrossPlatformEvent } from '@/platform/events';
import { disableAutoRun } from '../changes';
import { AudienceDialogs, type OpenDialog } from '../dialogs/AudienceDialogs';
import type { AudienceWorkspaceProps } from '../props';
import { useIsOwn } from '../use-is-own';
import { buildIcpChips, ConditionChips } from './ConditionChips';
import { FoundCompanyList } from './FoundCompanyList';
import { OpenTabs } from './OpenTabs';
import { useResults } from './use-results';
import { useRun } from './use-run';
import { useRunChatComposer } from './use-run-chat-composer';
import { DEFAULT_VIEW, type ViewSettings } from './view-settings';
import { WorkspaceHeader } from './WorkspaceHeader';
import styles from './workspace.module.css';

/** The workspace of an audience, with its companies, runs and chat. */
export function AudienceWorkspace(props: AudienceWorkspaceProps) {
  const agent = useAgentContext((state) => state.agents.find(({ id }) => id === props.agentId));
  const [view, setView] = useState(DEFAULT_VIEW);
  const changeView = useCallback(
    (change: Partial<ViewSettings>) => setView((current) => ({ ...current, ...change })),
    [],
  );
  // When another audience is opened, the key resets everything except the view.
  return agent ? (
    <Workspace key={agent.id} {...props} agent={agent} view={view} changeView={changeView} />
  ) : null;
}

interface WorkspaceProps extends AudienceWorkspaceProps {
  agent: AcquisitionAgent;
  view: ViewSettings;
  changeView: (change: Partial<ViewSettings>) => void;
}

function Workspace({ agent, agentId, agentName, autoOpenChatId, view, changeView }: WorkspaceProps) {
  const toast = useToast();
  const checkIsOwn = useIsOwn();
  const isOwn = checkIsOwn(agent);
  const agentStore = useAgentStore();
  const refreshAgents = useAgentContext((state) => state.refreshAgents);
  const run = useRun({ agentId, autoOpenChatId });
  const results = useResults(agentId, run);
  const { dispatch, counts, runChatId, isRunActive } = run;
  const { summary } = run.state;
  const composer = useRunChatComposer(run);
  const { openRunChatComposer, followUpLabel } = composer;
  const [open, setOpen] = useState<OpenDialog | null>(null);
  const openDialog = (dialog: OpenDialog['dialog']) => setOpen({ dialog, agent });

  const { companies, markRead } = results;
  useCrossPlatformEvent('chat:companyBasicDetailOpen', (event) => {
    if (!event || !(event.companyId > 0)) return;
    const company = companies.find(({ id }) => id === event.companyId);
    if (!company) return toast.info('该客户不在当前客群结果里');
    dispatch({ type: 'openCompany', company });
    markRead(company);
  });

  async function stopAutoRun(): Promise<void> {
    if (await disableAutoRun(agentStore, agentId))
      await Promise.all([run.refreshWorkspace(), refreshAgents()]);
  }

  const target = summary?.target_lead_count ?? agent.prompt_slots?.run?.target_lead_count ?? 0;
  const progress = `${counts.current}${target ? ` / ${target}` : ''} 家`;
  const isNew = isOwn && summary !== null && !summary.latest_run && !summary.total_companies && !isRunActive;
  return (
    <div className={styles.frame}>
      <section className={styles.main} aria-label={agentName}>
        {isNew && !view.isIntroClosed ? <Intro onClose={() => changeView({ isIntroClosed: true })} /> : null}
        <WorkspaceHeader
          agent={agent}
          agentName={agentName}
          isOwn={isOwn}
          run={run}
          progress={progress}
          onOpenDialog={openDialog}
          onToggleAutoRun={(isOn) => (isOn ? openDialog('autoRun') : stopAutoRun())}
        />
        <ConditionChips
          chips={buildIcpChips(agent)}
          isExpanded={view.areChipsOpen}
          onToggle={() => changeView({ areChipsOpen: !view.areChipsOpen })}
        />
        {isRunActive ? (
          <Progress
            text={progress}
            ratio={target ? Math.min(1, counts.current / target) : 0}
            onOpenChat={() => dispatch({ type: 'openChat', chatId: runChatId })}
          />
        ) : null}
        <FoundCompanyList
          run={run}
          results={results}
          view={view}
          changeView={changeView}
          openRunChatComposer={openRunChatComposer}
          followUpLabel={followUpLabel}
          onQuote={(chosen) =>
            openRunChatComposer({ quotes: chosen.map(buildCompanyBasicQuote), forceNewChat: false })
          }
          onStart={isOwn ? () => openDialog('run') : null}
        />
      </section>
      <OpenTabs
        agent={agent}
        agentName={agentName}
        run={run}
        composer={composer}
        width={view.panelWidth}
        onWidthChange={(panelWidth) => changeView({ panelWidth })}
      />
      <AudienceDialogs
        open={open}
        setOpen={setOpen}
        onRun={(_, choice, leadCount) => run.startAudienceRun(choice, leadCount)}
        onSaved={run.refreshWorkspace}
        hidesName
      />
    </div>
  );
}

const Intro = ({ onClose }: { onClose: () => void }) => (
  <div className={styles.intro} role="note">
    <Info size={16} aria-hidden />
    <p>告诉澜策你想找什么样的客户，它会去全网找到匹配的公司和联系人，结果沉淀在这里，并同步到潜客管理。</p>
    <Button tone="quiet" size="small" onClick={onClose}>
      知道了
    </Button>
    <IconButton Icon={X} label="关闭说明" onClick={onClose} />
  </div>
);

interface ProgressProps {
  text: string;
  /** From 0 to 1. */
  ratio: number;
  onOpenChat: () => void;
}
const Progress = ({ text, ratio, onOpenChat }: ProgressProps) => (
  <div className={styles.progress}>
    <span>正在搜索潜在客户（已找到 {text}）</span>
    <button type="button" onClick={onOpenChat}>
      查看找客过程 →
    </button>
    <progress aria-label="找客进度" value={Math.round(100 * ratio)} max={100} />
  </div>
);
