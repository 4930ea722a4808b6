import { CirclePlus, CopyPlus, EllipsisVertical, Search, Trash2 } from 'lucide-react';
import { memo, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';
import { IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure } from '@/design/controls/loading';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { AgentAvatar } from '@/design/icons-product';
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

const open = (id: number) => navigateAgentUrl(buildAgentUrl(id));
const begin = () => navigateAgentUrl(buildAgentNewUrl());

/** The sidebar's way through the audiences. */
export function AgentNav() {
  const agents = useAgentContext((state) => state.agents);
  const isKnown = useAgentContext((state) => state.agentsLoaded);
  const hasFailed = useAgentContext((state) => state.agentsFailure !== null);
  const refresh = useAgentContext((state) => state.refreshAgents);
  const me = useAuthContext((state) => state.authData?.userId);
  const { agentId } = useAgentRoute();
  const [query, setQuery] = useState('');
  const [isSearching, setSearching] = useState(false);
  const [deleting, setDeleting] = useState<AcquisitionAgent | null>(null);
  const wanted = query.trim().toLowerCase();
  const found = wanted ? agents.filter(({ name }) => name.toLowerCase().includes(wanted)) : agents;

  let body: ReactNode = (
    <ControlGroup role="group" label="客群" className={styles.list}>
      {found.map((agent) => (
        <AgentNavRow
          key={agent.id}
          agent={agent}
          isSelected={agent.id === agentId}
          isOwn={agent.user_id === me}
          onDelete={setDeleting}
        />
      ))}
    </ControlGroup>
  );
  if (!agents.length && !isKnown) body = hasFailed ? null : <p className={styles.note}>加载中...</p>;
  else if (!agents.length)
    body = (
      <button type="button" className={styles.first} onClick={begin}>
        <span className={styles.letter} aria-hidden>
          Y
        </span>
        还没有客群，先找第一批客户
      </button>
    );
  else if (!found.length) body = <p className={styles.note}>未找到匹配的客群</p>;

  return (
    <nav className={styles.nav} aria-label="我的客群">
      <div className={styles.head}>
        <h2>我的客群</h2>
        <IconButton
          Icon={Search}
          label="搜索客群"
          aria-expanded={isSearching}
          onClick={() => setSearching(!isSearching)}
        />
        <IconButton Icon={CirclePlus} label="新建客群" onClick={begin} />
      </div>
      {isSearching ? (
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the row was opened to type in it
        <GeneralSearchInput autoFocus value={query} onChangeText={setQuery} placeholder="搜索客群..." />
      ) : null}
      {hasFailed ? <LoadFailure text="客群列表加载失败" onRetry={() => void refresh()} /> : null}
      {body}
      <DeleteAudienceDialog agent={deleting} onClose={() => setDeleting(null)} />
    </nav>
  );
}

interface RowProps {
  agent: AcquisitionAgent;
  isSelected: boolean;
  /** Only its owner copies and deletes it. */
  isOwn: boolean;
  onDelete: (agent: AcquisitionAgent) => void;
}
const AgentNavRow = memo(function AgentNavRow({ agent, isSelected, isOwn, onDelete }: RowProps) {
  const { id, name, avatar_url } = agent;
  const [menuOpen, setMenuOpen] = useState(false);
  return (
    <div
      className={styles.entry}
      data-current={isSelected || undefined}
      data-menu={menuOpen || undefined}
      onContextMenu={(event) => {
        if (!isOwn) return;
        event.preventDefault();
        setMenuOpen(true);
      }}
    >
      <button
        type="button"
        className={styles.row}
        title={name}
        aria-label={name}
        aria-current={isSelected || undefined}
        onClick={() => open(id)}
      >
        <AgentAvatar avatarUrl={avatar_url ?? null} name={name} size={24} borderRadius={6} />
        <span className={styles.name}>{name}</span>
      </button>
      {isOwn ? (
        <ActionMenu
          name={`客群操作：${name}`}
          actions={[
            { label: '基于此客群新建', Icon: CopyPlus, run: () => pushNewAudienceFromCopy(id) },
            { label: '删除客群', Icon: Trash2, isDanger: true, run: () => onDelete(agent) },
          ]}
          open={menuOpen}
          onOpenChange={setMenuOpen}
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
      ) : null}
    </div>
  );
});
