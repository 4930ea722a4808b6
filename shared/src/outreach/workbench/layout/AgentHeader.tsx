/*
 * Connects the header of one assistant to the board. It joins two sources: the board's data, which
 * has the counts, and the shared list of assistants, which has the schedule. Presses become
 * dialogs in the board's store, a pool refill, or calls to the shared callbacks.
 */
import { useState } from 'react';
import { useOutreachContext } from '../../store';
import { resolveOutreachScheduleEnabled } from '../../model/work-state';
import { useBoard, useBoardState } from '../board/board-context';
import { OutreachWorkbenchAgentHeader } from '../banners/OutreachWorkbenchAgentHeader';
import { useSharedBoardProps } from './shared-props';

interface AgentHeaderProps {
  agentId: number;
  mode: 'all' | 'single';
  stickyTop: number;
  collapsed?: boolean;
  onToggleCollapse?: (() => void) | undefined;
}

/** Header of an assistant's companies, with its actions. */
export function AgentHeader({ agentId: id, mode, ...headerProps }: AgentHeaderProps) {
  const { store } = useBoard();
  const { agents, isReadOnly, isPlanning, isNarrow, onToggleAgent, onOpenConfig, onSelectAgentId } =
    useSharedBoardProps();
  // Undefined until the board's data has loaded, or if the assistant is not in it, hence the
  // fallbacks below.
  const agentOnBoard = useBoardState(({ data }) => data?.agents.find(({ agent_id }) => agent_id === id));
  const agent = agents.find((one) => one.id === id);
  const fillPool = useOutreachContext((state) => state.fillPool);
  const [isSwitching, setSwitching] = useState(false);

  const toggleWork = async () => {
    // A second press while the first is still under way is ignored.
    if (!agent || isSwitching) return;
    // Resuming sends mails again, so it needs a confirmation; pausing does not.
    if (!resolveOutreachScheduleEnabled(agent))
      return store.setState({ dialog: { kind: 'resume', agentId: id } });
    // finally also clears the flag when the request fails; otherwise the pill would stay disabled.
    setSwitching(true);
    await onToggleAgent(id, false).finally(() => setSwitching(false));
  };
  // The name falls back with ||, so an empty one is skipped too, while the avatar and the counts
  // fall back only on null or undefined.
  return (
    <OutreachWorkbenchAgentHeader
      {...headerProps}
      agentId={id}
      mode={mode}
      name={agentOnBoard?.agent_name || agent?.name || '触达助手'}
      avatarUrl={agentOnBoard?.agent_avatar_url ?? agent?.avatar_url ?? null}
      agent={agent}
      enabled={agentOnBoard?.enabled ?? true}
      pendingApproval={agentOnBoard?.pending_approval ?? 0}
      readOnly={isReadOnly(id)}
      planning={isPlanning(id)}
      workToggleBusy={isSwitching}
      narrow={isNarrow}
      onToggleWork={() => void toggleWork()}
      onManualAdd={() => store.setState({ dialog: { kind: 'add', agentId: id } })}
      onReplenish={() => {
        // Does not start a second refill while one is already looking for companies for this
        // assistant.
        if (!isPlanning(id)) void fillPool(id);
      }}
      onOpenConfig={() => onOpenConfig(id)}
      onSelectScope={() => onSelectAgentId(mode === 'all' ? id : null)}
    />
  );
}
