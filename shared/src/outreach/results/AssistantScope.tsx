import type { ReactNode } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { AgentChip } from '../parts/AgentChip';
import styles from '../parts/agent-chip.module.css';
import { OutreachAgentChipsRow } from '../parts/OutreachAgentChipsRow';

interface AssistantScopeProps {
  agents: readonly { agent_id: number; agent_name?: string }[];
  /** Empty for all assistants. */
  chosen: readonly number[];
  onChange: (ids: number[]) => void;
  /** The number shown on the "all" chip. */
  count?: number;
  trailing?: ReactNode;
}

/** Filters by one assistant or shows all. */
export const AssistantScope = ({ agents, chosen, onChange, count, trailing }: AssistantScopeProps) => (
  <ControlGroup label="查看哪个助手" className={styles.group}>
    <OutreachAgentChipsRow label={<span className={styles.label}>查看：</span>} trailing={trailing}>
      <AgentChip isChosen={chosen.length === 0} count={count} onPress={() => onChange([])}>
        全部助手
      </AgentChip>
      {agents.map(({ agent_id: id, agent_name: name }) => {
        const isChosen = chosen.length === 1 && chosen[0] === id;
        return (
          <AgentChip key={id} isChosen={isChosen} onPress={() => onChange(isChosen ? [] : [id])}>
            {name || `助手 #${id}`}
          </AgentChip>
        );
      })}
    </OutreachAgentChipsRow>
  </ControlGroup>
);
