import { getAgent } from '@/agents/calls/agents';
import { reasonOf, toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, readWithRetries } from '@/core/http/lost-response';
import { preventPageClose } from '@/platform/prevent-page-close';
import { getWholeOutreachPool } from '../calls/pool';
import { batchStartOutreachWorkflow } from '../calls/workflows';
import type { WorkflowStartResponse, WorkflowStartItem, WorkflowStartRequest } from '../model/enrolment';
import type { StoredOutreachPromptSlots } from '../model/form';
import { toValidIds } from './valid-ids';
import { summarizeFailureReasons } from './start-failures';

const BATCH_START_LIMIT = 20;
const ACCEPTED = 202;
const STATUSES_WITH_RESULTS = [200, ACCEPTED, 207];

interface Outcome {
  failedIds: readonly number[];
  /** Results of companies that failed. */
  failures: readonly WorkflowStartItem[];
  /** Error of the whole request. */
  error?: string;
}
const ALL_STARTED: Outcome = { failedIds: [], failures: [] };

/** Evaluates the response to a start request. */
export function outcomeOfStart(ids: readonly number[], response: ApiResult<WorkflowStartResponse>): Outcome {
  const isAccepted = response.status === ACCEPTED;
  const { items = [], batch_id } = response.error === undefined ? response.data : {};
  if (items.length && STATUSES_WITH_RESULTS.includes(response.status)) {
    const failures = ids.flatMap((id) => {
      const results = items.filter((item) => item.company_basic_id === id);
      const failure = results.find(({ ok }) => !ok);
      if (failure) return [failure];
      // An accepted request starts the companies missing from the response later.
      return results.length || isAccepted ? [] : [{ company_basic_id: id, ok: false }];
    });
    return { failedIds: failures.map(({ company_basic_id }) => company_basic_id), failures };
  }
  if (isAccepted && batch_id) return ALL_STARTED;
  return { failedIds: ids, failures: [], error: reasonOf(response, '批量启动失败') };
}

async function requestUnstarted(agentId: number): Promise<ApiResult<number[]>> {
  const pool = await getWholeOutreachPool(agentId, { pool_status: 'pending_outreach' });
  if (pool.error !== undefined) return pool;
  return { ...pool, data: pool.data.filter(({ plan }) => !plan).map(({ id }) => id) };
}
/** Companies of a pool whose outreach was not started yet; null if the pool cannot be read. */
export async function readUnstarted(agentId: number): Promise<number[] | null> {
  const unstarted = await readWithRetries(() => requestUnstarted(agentId));
  return unstarted.error === undefined ? unstarted.data : null;
}

/** Whether a successful response does not tell which companies were started. */
const hasNoResult = ({ data, error, status }: ApiResult<WorkflowStartResponse>): boolean =>
  error === undefined && !data.items?.length && !(status === ACCEPTED && data.batch_id);

/**
 * Starts the outreach to up to 20 companies. Without a result, the pool tells which have no plan yet, and only these are requested
 * again. The others must not be reported as failed: `enrol.ts` would remove them from the pool and delete their first mails.
 */
async function startBatch(request: WorkflowStartRequest): Promise<Outcome> {
  const { company_basic_ids: ids, agent_id } = request;
  const start = (company_basic_ids: number[]) =>
    batchStartOutreachWorkflow({ ...request, company_basic_ids }, () => requestUnstarted(agent_id));
  const response = await start(ids);
  const unstarted = isResponseLost(response) || hasNoResult(response) ? await readUnstarted(agent_id) : null;
  if (!unstarted) return outcomeOfStart(ids, response);
  const remaining = ids.filter((id) => unstarted.includes(id));
  if (!remaining.length) return ALL_STARTED;
  // Not sent again after a 504: the service could start them after they were reported as failed.
  return outcomeOfStart(remaining, response.status === GATEWAY_TIMEOUT ? response : await start(remaining));
}

export interface OutreachStartResult {
  /** At least some companies were started. */
  ok: boolean;
  /** The outcome as text, in one of these three. */
  success?: string;
  warning?: string;
  error?: string;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
}

function describeStart(ids: readonly number[], batches: readonly Outcome[]): OutreachStartResult {
  const failedCompanyIds = batches.flatMap(({ failedIds }) => failedIds);
  const startedCompanyIds = ids.filter((id) => !failedCompanyIds.includes(id));
  const count = startedCompanyIds.length;
  const result = { ok: count > 0, startedCompanyIds, failedCompanyIds };
  const lastError = batches.findLast(({ error }) => error)?.error;
  const reasons = summarizeFailureReasons(
    batches.flatMap(({ failures }) => failures),
    lastError,
  );
  if (!count) return { ...result, error: reasons };
  if (failedCompanyIds.length)
    return { ...result, warning: `部分启动成功（${count}/${ids.length}）。失败原因：${reasons}` };
  return { ...result, success: count === 1 ? '启动成功' : `启动成功：${count}` };
}

/** Starts the outreach to companies of a pool, 20 at a time. */
export async function startOutreachForCompanies(
  agentId: number,
  ids: readonly number[],
): Promise<OutreachStartResult> {
  const failure = { ok: false, startedCompanyIds: [], failedCompanyIds: [...ids] };
  if (!ids.length) return { ...failure, error: '没有可启动的潜客' };
  const agent = await getAgent<StoredOutreachPromptSlots>(agentId);
  if (agent.error !== undefined)
    return { ...failure, error: toUserMessage(agent, { fallback: '加载智能体配置失败' }).message };
  const schedule = agent.data.prompt_slots?.schedule;
  const settings = {
    agent_id: agentId,
    email_account_id: toValidIds([schedule?.email_account_id])[0],
    linkedin_account_id: toValidIds([schedule?.linkedin_account_id])[0],
    execution_mode: schedule?.execution_mode === 'full_auto' ? 'full_auto' : 'semi_auto',
  } as const;

  const batches: Outcome[] = [];
  // If the window were closed, the remaining companies would not start until the user opens the workbench again.
  const releasePage = ids.length > BATCH_START_LIMIT ? preventPageClose() : undefined;
  for (let offset = 0; offset < ids.length; offset += BATCH_START_LIMIT) {
    const company_basic_ids = ids.slice(offset, offset + BATCH_START_LIMIT);
    batches.push(await startBatch({ company_basic_ids, ...settings }));
  }
  releasePage?.();
  return describeStart(ids, batches);
}
