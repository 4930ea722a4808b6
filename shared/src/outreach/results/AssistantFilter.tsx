import type { ReactNode } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { AgentChip } from '../parts/AgentChip';
import styles from '../parts/agent-chip.module.css';
import { OutreachAgentChipsRow } from '../parts/OutreachAgentChipsRow';

interface AssistantFilterProps {
  agents: readonly { agent_id: number; agent_name?: string }[];
  /** The chosen assistant; empty for all. */
  selectedIds: readonly number[];
  onChange: (ids: number[]) => void;
  /** The number shown on the "all" chip. */
  count?: number | undefined;
  trailing?: ReactNode;
}

/** Filters by one assistant or shows all. */
export const AssistantFilter = ({ agents, selectedIds, onChange, count, trailing }: AssistantFilterProps) => (
  <ControlGroup label="查看哪个助手" className={styles.group}>
    <OutreachAgentChipsRow label={<span className={styles.label}>查看：</span>} trailing={trailing}>
      <AgentChip isChosen={selectedIds.length === 0} count={count} onPress={() => onChange([])}>
        全部助手
      </AgentChip>
      {agents.map(({ agent_id: id, agent_name: name }) => {
        const isChosen = selectedIds.includes(id);
        return (
          <AgentChip key={id} isChosen={isChosen} onPress={() => onChange(isChosen ? [] : [id])}>
            {name || `助手 #${id}`}
          </AgentChip>
        );
      })}
    </OutreachAgentChipsRow>
  </ControlGroup>
);
