import {
  ChartColumn,
  CirclePlus,
  Layers,
  LayoutDashboard,
  MailCheck,
  Search,
  type LucideIcon,
} from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure } from '@/design/controls/loading';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useThisMinute } from '@/platform/time';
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
import { useWorkbenchScope } from './use-workbench-scope';

const ICONS: Record<OutreachWorkbenchTab, LucideIcon> = {
  workbench: LayoutDashboard,
  dashboard: ChartColumn,
  email_records: MailCheck,
};

/** On the workbench its own panel shows the settings; elsewhere they have a page. */
function openConfig(agentId: number): void {
  if (isOnOutreachWorkbenchRoot()) emitCrossPlatformEvent('outreach:workbenchOpenConfig', { agentId });
  else navigation.navigate(buildOutreachDetailUrl(agentId, { tab: 'task_config' }));
}

/** The sidebar's way through outreach: all assistants or one, and the three views of their work. */
export function OutreachNav() {
  const agents = useOutreachContext((state) => state.agents);
  const isLoading = useOutreachContext(
    (state) => state.isLoadingAgents || !(state.agentsLoaded || state.agentsFailure),
  );
  const hasFailed = useOutreachContext((state) => state.agentsFailure !== null);
  const refresh = useOutreachContext((state) => state.refreshAgents);
  const { scope, show } = useWorkbenchScope();
  const [search, setSearch] = useState('');
  const [isSearching, setSearching] = useState(false);
  const now = useThisMinute();
  const found = findAssistants(agents, search);
  const { isOnRoot, agentId } = scope;
  const tab = isOnRoot ? scope.tab : 'workbench';

  let body = (
    <ControlGroup role="group" label="触达助手" className={styles.list}>
      <Entry
        Icon={Layers}
        label="全部触达助手"
        isCurrent={isOnRoot && agentId === null}
        onPress={() => show(null, tab)}
      />
      {found.map((agent) => (
        <AssistantRow
          key={agent.id}
          agent={agent}
          now={now}
          isCurrent={agent.id === agentId}
          onOpen={() => show(agent.id, tab)}
          onEdit={openConfig}
        />
      ))}
    </ControlGroup>
  );
  if (isLoading) body = <p className={styles.note}>加载中...</p>;
  else if (!found.length && !(hasFailed && !agents.length))
    body = <p className={styles.note}>{search.trim() ? '未找到匹配的助手' : '暂无触达助手'}</p>;
  else if (!found.length) body = <></>;

  return (
    <nav className={styles.nav} aria-label="触达助手">
      <div className={styles.head}>
        <h2>助手列表</h2>
        <IconButton
          Icon={Search}
          label="搜索助手"
          aria-expanded={isSearching}
          onClick={() => setSearching(!isSearching)}
        />
        <IconButton
          Icon={CirclePlus}
          label="新建助手"
          onClick={() => navigation.navigate(ROUTES.OUTREACH_NEW)}
        />
      </div>
      {isSearching ? (
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the row was opened to type in it
        <GeneralSearchInput autoFocus value={search} onChangeText={setSearch} placeholder="搜索助手..." />
      ) : null}
      {hasFailed && !isLoading ? (
        <LoadFailure text="助手列表加载失败" onRetry={() => void refresh()} />
      ) : null}
      {body}
      {!isLoading && agents.length ? (
        <ControlGroup role="group" label="触达视图" className={styles.tabs}>
          {OUTREACH_WORKBENCH_TABS.map(({ key, label }) => (
            <Entry
              key={key}
              Icon={ICONS[key]}
              label={label}
              isCurrent={isOnRoot && key === scope.tab}
              onPress={() => show(isOnRoot ? agentId : null, key)}
            />
          ))}
        </ControlGroup>
      ) : null}
    </nav>
  );
}

interface EntryProps {
  Icon: LucideIcon;
  label: string;
  isCurrent: boolean;
  onPress: () => void;
}
const Entry = ({ Icon, label, isCurrent, onPress }: EntryProps) => (
  <button type="button" className={styles.row} aria-current={isCurrent || undefined} onClick={onPress}>
    <span className={styles.tile}>
      <Icon size={18} aria-hidden />
    </span>
    <span className={styles.name}>{label}</span>
  </button>
);
