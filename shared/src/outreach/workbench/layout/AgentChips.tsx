/*
 * Draws one chip for all assistants and one for each assistant, with their company counts. The
 * selection belongs to the parent: a press only reports an id, or null for all, through onSelect.
 */
import { ControlGroup } from '@/design/controls/group';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import { AgentChip } from '../../parts/AgentChip';
import styles from '../../parts/agent-chip.module.css';
import { OutreachAgentChipsRow } from '../../parts/OutreachAgentChipsRow';

interface AgentChipsProps {
  agents: readonly OutreachWorkbenchAgent[];
  /**
   * Null means that all assistants are shown.
   */
  selectedAgentId: number | null;
  onSelect: (id: number | null) => void;
}
/** Selects the assistant whose companies the board shows. */
export function AgentChips({ agents, selectedAgentId, onSelect }: AgentChipsProps) {
  // Counts assistants, not companies: pending counts of 3, 0 and 5 give 2. With 0 the hint is left
  // out.
  const waiting = agents.filter(({ pending_approval }) => pending_approval > 0).length;
  // Pressing the chosen chip again reports null and so returns to all assistants. In the state
  // dot, waiting approvals outrank a pause, and only an explicit false counts as paused, so an
  // unknown state shows as working.
  return (
    <ControlGroup label="查看哪个助手" className={styles.group}>
      <OutreachAgentChipsRow
        label={
          <span className={styles.label}>查看：{waiting ? <em>{waiting} 个助手有待审批</em> : null}</span>
        }
      >
        <AgentChip
          isChosen={selectedAgentId === null}
          count={agents.reduce((sum, { total }) => sum + total, 0)}
          onPress={() => onSelect(null)}
        >
          全部助手
        </AgentChip>
        {agents.map(({ agent_id: id, agent_name: name, pending_approval: pending, enabled, total }) => (
          <AgentChip
            key={id}
            isChosen={selectedAgentId === id}
            isWaiting={pending > 0}
            count={total}
            onPress={() => onSelect(selectedAgentId === id ? null : id)}
          >
            <i data-state={pending > 0 ? 'waiting' : enabled === false ? 'paused' : 'working'} />
            <span className={styles.name} title={name}>
              {name}
            </span>
            {pending > 0 ? <b>待审批 {pending}</b> : null}
          </AgentChip>
        ))}
      </OutreachAgentChipsRow>
    </ControlGroup>
  );
}
