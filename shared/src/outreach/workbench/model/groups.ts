import type { OutreachPoolMember } from '../../model/member';
import type { OutreachWorkbenchAgent } from '../../model/workbench';

export interface WorkbenchGroup {
  agent: OutreachWorkbenchAgent;
  members: OutreachPoolMember[];
}
/** Groups the board's companies by assistant. Companies of unknown assistants are left out. */
export function groupWorkbenchMembersByAgent({
  agents,
  items,
  selectedAgentId,
  hideEmptyGroups = false,
}: {
  agents: readonly OutreachWorkbenchAgent[];
  items: readonly OutreachPoolMember[];
  selectedAgentId?: number | null;
  /** Set while anything except the status restricts the list. */
  hideEmptyGroups?: boolean;
}): WorkbenchGroup[] {
  return agents
    .filter(({ agent_id }) => !selectedAgentId || agent_id === selectedAgentId)
    .map((agent) => ({ agent, members: items.filter(({ agent_id }) => agent_id === agent.agent_id) }))
    .filter(({ members }) => !hideEmptyGroups || members.length > 0);
}
