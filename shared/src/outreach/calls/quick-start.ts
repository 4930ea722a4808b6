import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult } from '@/core/http';
import { flag, listOf, record } from '@/core/http/read-record';
import type {
  OutreachQuickStartJob,
  OutreachQuickStartPayload,
  OutreachQuickStartReadiness,
} from '../model/quick-start';

const PATH = '/outreach/agents/quick-start';

const readMailboxes = listOf(record<{ operational?: boolean }>({ operational: flag }));

export const getOutreachQuickStartReadiness = async (): Promise<ApiResult<OutreachQuickStartReadiness>> =>
  readData<OutreachQuickStartReadiness>(
    await apiCall('/outreach/quick-start/readiness'),
    '加载触达就绪状态失败',
    (readiness) => ({ ...readiness, email_accounts: readMailboxes(readiness.email_accounts) ?? [] }),
  );
export const submitOutreachQuickStart = async (
  payload: OutreachQuickStartPayload,
): Promise<ApiResult<{ job_id: string }>> =>
  readData<{ job_id: string }>(
    // The caller repeats it with the same `idempotency_key`, by which the service recognizes it.
    await sendChange('POST', PATH, payload, 'followed'),
    '一键启动失败，请检查配置后重试',
    (job) => (job.job_id ? job : undefined),
  );
export const getOutreachQuickStartStatus = async (jobId: string): Promise<ApiResult<OutreachQuickStartJob>> =>
  readData(await apiCall(`${PATH}/${encodeURIComponent(jobId)}`), '查询创建进度失败');
