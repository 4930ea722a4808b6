import type { AgentRecord } from '../../agents/records';
import { visibleAgents } from '../../agents/visible';
import { newestBy, type Call } from '../../core';

export const allAssistants = (call: Call): AgentRecord[] =>
  visibleAgents(call)
    .filter(({ agent_type }) => agent_type === 'linkedin_outreach')
    .toSorted(newestBy('created_at'));

/** The assistants selected in the query; all visible ones when it names none or "all". */
export function assistantsOf(call: Call): AgentRecord[] {
  const selected = call.list('agent_ids').filter((id) => id !== 'all');
  return allAssistants(call).filter(({ id }) => !selected.length || selected.includes(String(id)));
}
