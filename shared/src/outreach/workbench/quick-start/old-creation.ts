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

/**
 * Finds out why a creation that was started long ago has failed. Returns null if the assistant was created, and undefined if
 * that remains unknown.
 */
export async function readOldError(jobId: string, agentName: string): Promise<string | null | undefined> {
  const ended = await poll({
    request: () => readStatus(jobId),
    hasEnded: ({ status }) => ['succeeded', 'failed', FORGOTTEN].includes(status),
    intervalMs: POLL_INTERVAL_MS,
    maxRequests: MAX_POLLS,
    maxFailures: Infinity,
  });
  if (ended.end !== 'done') return undefined;
  const { status, error_message } = ended.result;
  if (status === 'succeeded') return null;
  if (status === 'failed') return error_message || CREATION_FAILED;
  const agents = await readWithRetries(() => listAgents({ agent_type: OUTREACH_AGENT }));
  if (agents.error !== undefined) return undefined;
  return agents.data.items.some(({ name }) => name === agentName.trim()) ? null : CREATION_FAILED;
}
