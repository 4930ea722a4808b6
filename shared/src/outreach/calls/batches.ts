import { readData } from '@/agents/calls/read-data';
import { apiCall, readList, sendChange, type ApiResult } from '@/core/http';
import { listOf, number, record, text, withDefaults, type Reader } from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type { OutreachPoolBatch, OutreachPoolBatchRequest, PoolFillStatus } from '../model/pool-batch';

const batchPath = (agentId: number) => `/agents/${agentId}/outreach-pool/batch`;
const fillPath = (agentId: number) => `/agents/${agentId}/reviews/generate`;

/** A batch that was just accepted may have no items yet. */
const readBatch = withDefaults(
  record<Pick<OutreachPoolBatch, 'batch_id' | 'succeeded' | 'items'>>(
    {
      batch_id: text,
      succeeded: number,
      items: listOf(
        record<{ company_basic_id: number }>(
          { company_basic_id: number },
          { required: ['company_basic_id'] },
        ),
      ),
    },
    { required: ['batch_id'] },
  ),
  { succeeded: 0, items: [] },
) as Reader<OutreachPoolBatch>;

/**
 * Submits one action for several companies, which the service processes in the background. By the token it recognizes a repeated
 * request: a second batch would send each company its next mail. A service that does not know the token ignores it in the address.
 */
export async function acceptOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  token: string,
): Promise<ApiResult<OutreachPoolBatch>> {
  return readData<OutreachPoolBatch>(
    await sendChange('POST', batchPath(agentId), request, 'followed', {
      query: { client_token: token },
    }),
    '批量操作受理失败',
    readBatch,
  );
}
export const listOutreachPoolBatches = async (
  agentId: number,
): Promise<ApiResult<{ items: OutreachPoolBatch[] }>> =>
  readList(await apiCall<{ data?: unknown }>(batchPath(agentId)), ({ data }) => ({
    // For an assistant without batches the list may be missing; that is not an error.
    items: listOf(readBatch)(isRecord(data) ? data['batches'] : data) ?? [],
  }));

const readFill = (response: ApiResult) =>
  readData<PoolFillStatus>(response, '补池推荐失败', (fill) =>
    text(fill.status) ? { ...fill, status: String(fill.status) } : undefined,
  );
/** Starts a search for companies that fit the pool. */
export const generatePoolFillReview = (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  sendChange(
    'POST',
    fillPath(agentId),
    {},
    {
      isCostly: false,
      read: () => getPoolFillGenerateStatus(agentId),
      find: (job) => (job.status === 'in_progress' ? job : undefined),
    },
    { parse: readFill },
  );
export const getPoolFillGenerateStatus = async (agentId: number): Promise<ApiResult<PoolFillStatus>> =>
  readFill(await apiCall(`${fillPath(agentId)}/status`));
