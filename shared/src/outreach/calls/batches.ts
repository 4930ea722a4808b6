import { readData } from '@/agents/calls/read-data';
import { apiCall, jsonRequest, readList, type ApiResult } from '@/core/http';
import { randomUuid } from '@/core/random-id';
import { listOf, number, record, text, withDefaults, type Reader } from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type { OutreachPoolBatch, OutreachPoolBatchRequest, PoolFillStatus } from '../model/pool-batch';

const batchPath = (agentId: number) => `/agents/${agentId}/outreach-pool/batch`;
const fillPath = (agentId: number) => `/agents/${agentId}/reviews/generate`;

/** One that has just been accepted may name no company yet. */
const readBatch = withDefaults(
  record<Pick<OutreachPoolBatch, 'batch_id' | 'succeeded' | 'items'>>(
    {
      batch_id: text,
      succeeded: number,
      items: listOf(record<{ company_basic_id: number }>({ company_basic_id: number }, 'company_basic_id')),
    },
    'batch_id',
  ),
  { succeeded: 0, items: [] },
) as Reader<OutreachPoolBatch>;

/**
 * Hands over one action for many companies; the service works on it by itself. The token names this request: a browser repeats a
 * POST by itself when its connection is reset, and a second batch would send the next mails.
 */
export async function acceptOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
): Promise<ApiResult<OutreachPoolBatch>> {
  const { company_tag_ids, ...fields } = request;
  return readData<OutreachPoolBatch>(
    await apiCall(
      batchPath(agentId),
      jsonRequest('POST', {
        ...fields,
        ...(company_tag_ids?.length ? { company_tag_ids } : {}),
        client_token: randomUuid(),
      }),
    ),
    '批量操作受理失败',
    (batch) => readBatch(batch) ?? undefined,
  );
}
export const listOutreachPoolBatches = async (
  agentId: number,
): Promise<ApiResult<{ items: OutreachPoolBatch[] }>> =>
  readList(await apiCall<{ data?: unknown }>(batchPath(agentId)), ({ data }) => ({
    // An assistant without any may get no list: its first batch must not be refused for that.
    items: listOf(readBatch)(isRecord(data) ? data['batches'] : data) ?? [],
  }));

const readFill = (answer: ApiResult) =>
  readData<PoolFillStatus>(answer, '补池推荐失败', (fill) =>
    text(fill.status) ? { ...fill, status: String(fill.status) } : undefined,
  );
/** Has the service look for companies that fit into a pool. */
export const generatePoolFillReview = async (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  readFill(await apiCall(fillPath(agentId), jsonRequest('POST', {})));
export const getPoolFillGenerateStatus = async (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  readFill(await apiCall(`${fillPath(agentId)}/status`));
