import { ChartColumn, Layers, LayoutDashboard, MailCheck, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { AgentsPanel, PanelList, PanelNote } from '@/agents/navigation/panel/AgentsPanel';
import { PanelEntry } from '@/agents/navigation/panel/PanelEntry';
import { deliverCrossPlatformEvent } from '@/platform/events';
import { useCurrentMinute } from '@/platform/time';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { buildOutreachDetailUrl } from '../detail-url';
import { useOutreachContext } from '../store';
import {
  isOnOutreachWorkbenchRoot,
  OUTREACH_WORKBENCH_TABS,
  type OutreachWorkbenchTab,
} from '../workbench-url';
import { AssistantRow } from './AssistantRow';
import { findAssistants } from './find-assistants';
import styles from './nav.module.css';
import { resolveOutreachNavSelection, useWorkbenchScope } from './use-workbench-scope';

const ICONS: Record<OutreachWorkbenchTab, LucideIcon> = {
  workbench: LayoutDashboard,
  dashboard: ChartColumn,
  email_records: MailCheck,
};

/**
 * Opens the settings in the workbench's drawer. Elsewhere, or before the workbench has loaded, navigates to their
 * page.
 */
function openConfig(agentId: number): void {
  const isOpenedInDrawer =
    isOnOutreachWorkbenchRoot() && deliverCrossPlatformEvent('outreach:workbenchOpenConfig', { agentId });
  if (!isOpenedInDrawer) navigation.navigate(buildOutreachDetailUrl(agentId, { tab: 'task_config' }));
}

/** Outreach in the sidebar: selects all assistants or one, and the workbench's tab. */
export function OutreachNav() {
  const agents = useOutreachContext((state) => state.agents);
  const isLoading = useOutreachContext(
    (state) => state.isLoadingAgents || !(state.agentsLoaded || state.agentsFailure),
  );
  const hasFailed = useOutreachContext((state) => state.agentsFailure !== null);
  const refresh = useOutreachContext((state) => state.refreshAgents);
  const { scope, openWorkbench } = useWorkbenchScope();
  const [search, setSearch] = useState('');
  const now = useCurrentMinute();
  const matchingAgents = findAssistants(agents, search);
  const { isOnRoot, agentId } = scope;
  const selection = resolveOutreachNavSelection(scope);
  const tab = isOnRoot ? scope.tab : 'workbench';

  const renderAssistants = () => {
    if (isLoading) return <PanelNote>加载中...</PanelNote>;
    // The panel shows the failure itself.
    if (hasFailed && !agents.length) return null;
    if (!matchingAgents.length)
      return <PanelNote>{search.trim() ? '未找到匹配的助手' : '暂无触达助手'}</PanelNote>;
    return (
      <PanelList label="触达助手">
        <Entry
          Icon={Layers}
          label="全部触达助手"
          isCurrent={selection.isAllAgentsSelected}
          onPress={() => openWorkbench(null, tab)}
        />
        {matchingAgents.map((agent) => (
          <AssistantRow
            key={agent.id}
            agent={agent}
            now={now}
            isCurrent={selection.isAgentSelected(agent.id)}
            onOpen={() => openWorkbench(agent.id, tab)}
            onEdit={openConfig}
          />
        ))}
      </PanelList>
    );
  };
  return (
    <AgentsPanel
      className={styles.panel}
      label="触达助手"
      title="助手列表"
      noun="助手"
      query={search}
      onQueryChange={setSearch}
      onAdd={() => navigation.navigate(ROUTES.OUTREACH_NEW)}
      hasFailed={hasFailed && !isLoading}
      onRetry={() => void refresh()}
    >
      {renderAssistants()}
      {!isLoading && agents.length ? (
        <div className={styles.tabs}>
          <PanelList label="触达视图">
            {OUTREACH_WORKBENCH_TABS.map(({ key, label }) => (
              <Entry
                key={key}
                Icon={ICONS[key]}
                label={label}
                isCurrent={selection.isTabSelected(key)}
                onPress={() => openWorkbench(isOnRoot ? agentId : null, key)}
              />
            ))}
          </PanelList>
        </div>
      ) : null}
    </AgentsPanel>
  );
}

interface EntryProps {
  Icon: LucideIcon;
  label: string;
  isCurrent: boolean;
  onPress: () => void;
}
const Entry = ({ Icon, label, isCurrent, onPress }: EntryProps) => (
  <PanelEntry
    className={styles.workbenchLink}
    name={label}
    picture={
      <span className={styles.tile}>
        <Icon size={18} aria-hidden />
      </span>
    }
    isCurrent={isCurrent}
    onOpen={onPress}
  />
);
