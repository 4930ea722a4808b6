import type { OutreachPoolMember } from '../../model/member';
import type { OutreachWorkbenchAgent } from '../../model/workbench';

export interface WorkbenchGroup {
  agent: OutreachWorkbenchAgent;
  members: OutreachPoolMember[];
}
/** The board's companies below their assistants; one whose assistant is not there is not shown. */
export function groupWorkbenchMembersByAgent({
  agents,
  items,
  selectedAgentId,
  hideEmptyGroups = false,
}: {
  agents: readonly OutreachWorkbenchAgent[];
  items: readonly OutreachPoolMember[];
  selectedAgentId?: number | null;
  /** While a filter is set: assistants without a match say nothing. */
  hideEmptyGroups?: boolean;
}): WorkbenchGroup[] {
  return agents
    .filter(({ agent_id }) => !selectedAgentId || agent_id === selectedAgentId)
    .map((agent) => ({ agent, members: items.filter(({ agent_id }) => agent_id === agent.agent_id) }))
    .filter(({ members }) => !hideEmptyGroups || members.length > 0);
}
