import { CopyPlus, EllipsisVertical, Trash2 } from 'lucide-react';
import { memo, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { AgentAvatar } from '@/design/icons-product';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import {
  buildAgentNewUrl,
  buildAgentUrl,
  navigateAgentUrl,
  pushNewAudienceFromCopy,
  useAgentRoute,
} from '../address';
import type { AcquisitionAgent } from '../model/record';
import { useAgentContext } from '../store';
import { DeleteAudienceDialog } from './DeleteAudienceDialog';
import styles from './nav.module.css';
import { AgentsPanel, PanelList, PanelNote } from './panel/AgentsPanel';
import { PanelEntry, type PanelMenuState } from './panel/PanelEntry';

const open = (id: number) => navigateAgentUrl(buildAgentUrl(id));
const openNew = () => navigateAgentUrl(buildAgentNewUrl());

/** The list of audiences in the sidebar. */
export function AgentNav() {
  const agents = useAgentContext((state) => state.agents);
  const isLoaded = useAgentContext((state) => state.agentsLoaded);
  const hasFailed = useAgentContext((state) => state.agentsFailure !== null);
  const refresh = useAgentContext((state) => state.refreshAgents);
  const userId = useAuthContext((state) => state.authData?.userId);
  const { agentId } = useAgentRoute();
  const [query, setQuery] = useState('');
  const [deleting, setDeleting] = useState<AcquisitionAgent | null>(null);
  const search = normalizeForSearch(query);
  const matches = search ? agents.filter(({ name }) => normalizeForSearch(name).includes(search)) : agents;

  function renderList(): ReactNode {
    if (!agents.length && !isLoaded) return hasFailed ? null : <PanelNote>加载中...</PanelNote>;
    if (!agents.length)
      return (
        <button type="button" className={styles.emptyState} onClick={openNew}>
          <span className={styles.placeholderAvatar} aria-hidden>
            Y
          </span>
          还没有客群，先找第一批客户
        </button>
      );
    if (!matches.length) return <PanelNote>未找到匹配的客群</PanelNote>;
    return (
      <PanelList label="客群">
        {matches.map((agent) => (
          <AgentNavRow
            key={agent.id}
            agent={agent}
            isSelected={agent.id === agentId}
            isOwn={agent.user_id === userId}
            onDelete={setDeleting}
          />
        ))}
      </PanelList>
    );
  }

  return (
    <AgentsPanel
      label="我的客群"
      title="我的客群"
      noun="客群"
      query={query}
      onQueryChange={setQuery}
      onAdd={openNew}
      hasFailed={hasFailed}
      onRetry={() => void refresh()}
    >
      {renderList()}
      <DeleteAudienceDialog agent={deleting} onClose={() => setDeleting(null)} />
    </AgentsPanel>
  );
}

interface RowProps {
  agent: AcquisitionAgent;
  isSelected: boolean;
  /** Only the owner can copy or delete it. */
  isOwn: boolean;
  onDelete: (agent: AcquisitionAgent) => void;
}
const AgentNavRow = memo(function AgentNavRow({ agent, isSelected, isOwn, onDelete }: RowProps) {
  const { id, name, avatar_url } = agent;
  const renderMenu = (state: PanelMenuState) => (
    <ActionMenu
      name={`客群操作：${name}`}
      actions={[
        { label: '基于此客群新建', Icon: CopyPlus, run: () => pushNewAudienceFromCopy(id) },
        { label: '删除客群', Icon: Trash2, isDanger: true, run: () => onDelete(agent) },
      ]}
      {...state}
      placement="right-start"
      offset={6}
      width={200}
      maxHeight={220}
    >
      {(trigger) => (
        <GeneralPressable {...trigger} accessibilityLabel={`更多操作：${name}`} className={styles.menu}>
          <EllipsisVertical size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
  return (
    <PanelEntry
      className={styles.entry}
      name={name}
      picture={<AgentAvatar avatarUrl={avatar_url ?? null} name={name} size={24} borderRadius={6} />}
      isCurrent={isSelected}
      onOpen={() => open(id)}
    >
      {isOwn ? renderMenu : undefined}
    </PanelEntry>
  );
});
