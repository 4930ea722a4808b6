import { getAgent } from '@/agents/calls/agents';
import { reasonOf, toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { isResponseLost, readWithRetries } from '@/core/http/lost-response';
import { preventPageClose } from '@/platform/prevent-page-close';
import { getWholeOutreachPool } from '../calls/pool';
import { batchStartOutreachWorkflow } from '../calls/workflows';
import type { WorkflowStartAnswer, WorkflowStartItem, WorkflowStartRequest } from '../model/enrolment';
import type { StoredOutreachPromptSlots } from '../model/form';
import { companyIds } from './company-ids';
import { summarizeFailureReasons } from './start-failures';
import type { OutreachStartResult } from './types';

const BATCH_START_LIMIT = 20;
const ACCEPTED = 202;
const ANSWERED = [200, ACCEPTED, 207];
const FAILED = '批量启动失败';

interface Outcome {
  failedIds: readonly number[];
  /** What the service says of single companies. */
  reasons: WorkflowStartItem[];
  /** Why nobody was started. */
  error?: string;
}

/** What became of the companies of one request. */
export function outcomeOfStart(ids: readonly number[], answer: ApiResult<WorkflowStartAnswer>): Outcome {
  const isAccepted = answer.status === ACCEPTED;
  const { items, batch_id } = answer.error === undefined ? (answer.data ?? {}) : {};
  if (ANSWERED.includes(answer.status) && Array.isArray(items) && items.length) {
    const reasons = ids.flatMap((id): WorkflowStartItem[] => {
      const told = items.filter((item) => item.company_basic_id === id);
      const failed = told.filter(({ ok }) => !ok).slice(0, 1);
      // One that is left out will start later, or nobody knows of it.
      return told.length || isAccepted ? failed : [{ company_basic_id: id, ok: false }];
    });
    return { failedIds: reasons.map(({ company_basic_id }) => company_basic_id), reasons };
  }
  if (isAccepted && batch_id) return { failedIds: [], reasons: [] };
  return {
    failedIds: ids,
    reasons: [],
    error: reasonOf(answer, FAILED),
  };
}

/** Those of a pool whose outreach nobody has begun. */
export async function readWaiting(agentId: number): Promise<number[] | null> {
  const pool = await readWithRetries(() =>
    getWholeOutreachPool(agentId, { pool_status: 'pending_outreach' }),
  );
  return pool.error === undefined ? pool.data.filter(({ plan }) => !plan).map(({ id }) => id) : null;
}

/** Neither of single companies nor of all. */
const saysNothing = ({ data, error, status }: ApiResult<WorkflowStartAnswer>): boolean =>
  error === undefined && !data?.items?.length && !(status === ACCEPTED && data?.batch_id);

const accountId = (id: unknown): number | undefined => companyIds([id])[0];

/**
 * They may have been started although the answer was lost, and would be taken out of the pool with their first mails:
 * those that nobody plans for yet are asked for once more.
 */
async function startSome(request: WorkflowStartRequest): Promise<Outcome> {
  const { company_basic_ids: ids, agent_id } = request;
  const answer = await batchStartOutreachWorkflow(request);
  const waiting = isResponseLost(answer) || saysNothing(answer) ? await readWaiting(agent_id) : null;
  if (!waiting) return outcomeOfStart(ids, answer);
  const left = ids.filter((id) => waiting.includes(id));
  if (!left.length) return { failedIds: [], reasons: [] };
  return outcomeOfStart(left, await batchStartOutreachWorkflow({ ...request, company_basic_ids: left }));
}

/** Has an assistant begin with companies of its pool, 20 at a time. */
export async function startOutreachForCompanies(
  agentId: number,
  given: readonly unknown[],
): Promise<OutreachStartResult> {
  const ids = companyIds(given);
  const nobody = { ok: false, startedCompanyIds: [], failedCompanyIds: ids };
  if (!ids.length) return { ...nobody, error: '没有可启动的潜客' };
  const agent = await getAgent<StoredOutreachPromptSlots>(agentId);
  if (agent.error !== undefined)
    return { ...nobody, error: toUserMessage(agent, { fallback: '加载智能体配置失败' }).message };
  const schedule = agent.data.prompt_slots?.schedule;
  const email_account_id = accountId(schedule?.email_account_id);
  const linkedin_account_id = accountId(schedule?.linkedin_account_id);

  const failed = new Set<number>();
  const reasons: WorkflowStartItem[] = [];
  let lastError: string | undefined;
  // Those that have not been asked for yet would leave the pool again, without a word.
  const letGo = ids.length > BATCH_START_LIMIT ? preventPageClose() : undefined;
  for (let at = 0; at < ids.length; at += BATCH_START_LIMIT) {
    const some = ids.slice(at, at + BATCH_START_LIMIT);
    const outcome = await startSome({
      company_basic_ids: some,
      agent_id: agentId,
      ...(email_account_id && { email_account_id }),
      ...(linkedin_account_id && { linkedin_account_id }),
      execution_mode: schedule?.execution_mode === 'full_auto' ? 'full_auto' : 'semi_auto',
    });
    for (const id of outcome.failedIds) failed.add(id);
    reasons.push(...outcome.reasons);
    lastError = outcome.error ?? lastError;
  }

  letGo?.();

  const started = ids.filter((id) => !failed.has(id));
  const result = { ok: started.length > 0, startedCompanyIds: started, failedCompanyIds: [...failed] };
  const summary = summarizeFailureReasons(reasons, lastError);
  if (!started.length) return { ...result, error: summary };
  if (!failed.size)
    return { ...result, success: started.length === 1 ? '启动成功' : `启动成功：${started.length}` };
  return {
    ...result,
    warning: `部分启动成功（${started.length}/${ids.length}）。失败原因：${summary}`,
  };
}
