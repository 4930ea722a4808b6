import { readData } from '@/agents/calls/read-data';
import { apiCall, jsonRequest, readList, type ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
import type { OutreachPoolBatch, OutreachPoolBatchRequest, PoolFillStatus } from '../model/pool-batch';

const batchPath = (agentId: number) => `/agents/${agentId}/outreach-pool/batch`;
const fillPath = (agentId: number) => `/agents/${agentId}/reviews/generate`;

/** Still doing just this. */
const isAtWorkOn =
  ({ action, company_basic_ids: ids }: OutreachPoolBatchRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    batch.action === action &&
    !['completed', 'failed'].includes(batch.status) &&
    batch.items.length === ids.length &&
    batch.items.every(({ company_basic_id }) => ids.includes(company_basic_id));

/**
 * Hands over one action for many companies; the service works on it by itself, also when its answer was lost: nobody is to
 * read that nothing is sent while mails go out.
 */
export async function acceptOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
): Promise<ApiResult<OutreachPoolBatch>> {
  const { company_tag_ids, ...fields } = request;
  const accepted = readData<OutreachPoolBatch>(
    await apiCall(
      batchPath(agentId),
      jsonRequest('POST', { ...fields, ...(company_tag_ids?.length ? { company_tag_ids } : {}) }),
    ),
    '批量操作受理失败',
    (batch) => (batch.batch_id ? batch : undefined),
  );
  return outcomeOf(
    accepted,
    () => listOutreachPoolBatches(agentId),
    ({ items }) => items.find(isAtWorkOn(request)),
  );
}
export const listOutreachPoolBatches = async (
  agentId: number,
): Promise<ApiResult<{ items: OutreachPoolBatch[] }>> =>
  readList(
    await apiCall<{ data?: { batches?: OutreachPoolBatch[] } | null }>(batchPath(agentId)),
    ({ data }) => ({ items: data?.batches ?? [] }),
  );

const readFill = (answer: ApiResult) =>
  readData<PoolFillStatus>(answer, '补池推荐失败', (fill) => (fill.status ? fill : undefined));
/** Has the service look for companies that fit into a pool. */
export const generatePoolFillReview = async (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  readFill(await apiCall(fillPath(agentId), jsonRequest('POST', {})));
export const getPoolFillGenerateStatus = async (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  readFill(await apiCall(`${fillPath(agentId)}/status`));
