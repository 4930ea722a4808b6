import type { AgentRecord } from '../../agents/records';
import { visibleAgents } from '../../agents/visible';
import type { Call } from '../../core/call';
import { newestBy } from '../../core/resource';

export const allAssistants = (call: Call): AgentRecord[] =>
  visibleAgents(call)
    .filter(({ agent_type }) => agent_type === 'linkedin_outreach')
    .toSorted(newestBy('created_at'));

/** The assistants that the query names; "all" or nothing: every one that the caller sees. */
export function assistantsOf(call: Call): AgentRecord[] {
  const wanted = call.list('agent_ids').filter((id) => id !== 'all');
  return allAssistants(call).filter(({ id }) => !wanted.length || wanted.includes(String(id)));
}
