import type { AgentRecord } from '../../agents/records';
import { visible } from '../../agents/visible';
import type { Call } from '../../core/call';
import { newestBy } from '../../core/resource';

/** The assistants that the query names; "all" or nothing: every one that the caller sees. */
export function assistantsOf(call: Call): AgentRecord[] {
  const wanted = call.list('agent_ids').filter((id) => id !== 'all');
  return visible(call)
    .filter(
      ({ agent_type, id }) =>
        agent_type === 'linkedin_outreach' && (!wanted.length || wanted.includes(String(id))),
    )
    .toSorted(newestBy('created_at'));
}
