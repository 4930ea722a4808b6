import { listAgents } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import { readWithRetries } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { getOutreachQuickStartStatus } from '../../calls/quick-start';
import { CREATION_FAILED } from './created-notice';

const POLL_INTERVAL_MS = 3000;
const MAX_POLLS = 100;
const FORGOTTEN = 'forgotten';

/** The status of a job; `FORGOTTEN` if the service no longer has it. */
async function readStatus(jobId: string): ReturnType<typeof getOutreachQuickStartStatus> {
  const response = await getOutreachQuickStartStatus(jobId);
  return response.status === 404 ? { data: { status: FORGOTTEN }, status: 200 } : response;
}

/** The assistant, or why there is none. */
type OldResult = { agentId: number | null } | { error: string };

/** Finds out what became of a creation that was started long ago; undefined if that remains unknown. */
export async function readOldResult(jobId: string, agentName: string): Promise<OldResult | undefined> {
  const ended = await poll({
    request: () => readStatus(jobId),
    hasEnded: ({ status }) => ['succeeded', 'failed', FORGOTTEN].includes(status),
    intervalMs: POLL_INTERVAL_MS,
    maxRequests: MAX_POLLS,
    maxFailures: Infinity,
  });
  if (ended.end !== 'done') return undefined;
  const { status, error_message, agent_id = null } = ended.result;
  if (status === 'succeeded') return { agentId: agent_id };
  if (status === 'failed') return { error: error_message || CREATION_FAILED };
  const agents = await readWithRetries(() => listAgents({ agent_type: OUTREACH_AGENT }));
  if (agents.error !== undefined) return undefined;
  const agent = agents.data.items.find(({ name }) => name === agentName.trim());
  return agent ? { agentId: agent.id } : { error: CREATION_FAILED };
}
