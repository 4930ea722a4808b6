import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult, type Query } from '@/core/http';
import { toSearchQuery } from '@/platform/search-query';
import type { OutreachDashboardV2Data } from '../model/dashboard';
import { readDashboard } from './read-dashboard';
import { readEmailRecord, readEmailRecordsPage } from './read-email-record';
import type { OutreachEmailRecord, OutreachEmailRecordsPage } from '../model/email-record';

/** Sent mails and statistics. */

const RECORDS = '/outreach/email-records';
const idsOrUndefined = (list: readonly number[] | undefined) => (list?.length ? list : undefined);
const textOrUndefined = (value: string | undefined) => value || undefined;

interface EmailRecordsFilter {
  agentIds?: readonly number[];
  emailAccountId?: number | null;
  companyBasicId?: number | null;
  status?: string;
  period?: string;
  start?: string;
  end?: string;
  q?: string;
  sequenceNo?: number | null;
  sort?: string;
  page?: number;
  pageSize?: number;
}
const recordsQuery = (filter: EmailRecordsFilter): Query => ({
  agent_ids: idsOrUndefined(filter.agentIds),
  email_account_id: filter.emailAccountId || undefined,
  company_basic_id: filter.companyBasicId || undefined,
  status: textOrUndefined(filter.status),
  period: textOrUndefined(filter.period),
  start: textOrUndefined(filter.start),
  end: textOrUndefined(filter.end),
  q: toSearchQuery(filter.q),
  sequence_no: filter.sequenceNo || undefined,
  sort: textOrUndefined(filter.sort),
  page: filter.page ?? 1,
  page_size: filter.pageSize ?? 20,
});
export const listOutreachEmailRecords = async (
  filter: EmailRecordsFilter = {},
): Promise<ApiResult<OutreachEmailRecordsPage>> =>
  readData<OutreachEmailRecordsPage>(
    await apiCall(RECORDS, {}, recordsQuery(filter)),
    '加载发信记录失败',
    readEmailRecordsPage,
  );
export const getOutreachEmailRecord = async (id: number | string): Promise<ApiResult<OutreachEmailRecord>> =>
  readData<OutreachEmailRecord>(
    await apiCall(`${RECORDS}/${encodeURIComponent(id)}`),
    '加载发信详情失败',
    readEmailRecord,
  );

interface UnreadCount {
  unread_count: number;
}
export const getOutreachEmailUnreadCount = async (): Promise<ApiResult<UnreadCount>> =>
  readData(await apiCall(`${RECORDS}/unread-count`), '获取未读回复数失败');
export const markOutreachEmailRepliesRead = async ({
  recordIds = [],
  eventIds = [],
  markAll = false,
}: {
  recordIds?: readonly (number | string)[];
  eventIds?: readonly (number | string)[];
  markAll?: boolean;
}): Promise<ApiResult<UnreadCount>> =>
  readData(
    await sendChange(
      'POST',
      `${RECORDS}/mark-read`,
      { record_ids: recordIds, event_ids: eventIds, mark_all: markAll },
      'repeatable',
    ),
    '标记已读失败',
  );

interface OutreachDashboardQuery {
  agentId?: number | null;
  agentIds?: readonly number[];
  period?: string;
  start?: string;
  end?: string;
  companyQ?: string;
  country?: string;
  companyStatus?: string;
  sort?: string;
  companyPage?: number;
  trendGrain?: string;
}
const scopeQuery = ({ agentId, agentIds, period, start, end }: OutreachDashboardQuery): Query => ({
  agent_id: agentId || undefined,
  agent_ids: idsOrUndefined(agentIds),
  period: textOrUndefined(period),
  start: textOrUndefined(start),
  end: textOrUndefined(end),
});
export const NO_DASHBOARD = '数据看板接口还不是新版，请确认本地后端已启动，请稍后重试';
export const getOutreachDashboardV2 = async (
  filter: OutreachDashboardQuery = {},
): Promise<ApiResult<OutreachDashboardV2Data>> =>
  readData<OutreachDashboardV2Data>(
    await apiCall(
      '/outreach/dashboard',
      {},
      {
        ...scopeQuery(filter),
        company_q: toSearchQuery(filter.companyQ),
        country: textOrUndefined(filter.country),
        company_status: textOrUndefined(filter.companyStatus),
        sort: textOrUndefined(filter.sort),
        company_page: filter.companyPage,
        trend_grain: textOrUndefined(filter.trendGrain),
      },
    ),
    NO_DASHBOARD,
    readDashboard,
  );

/** Statistics of one assistant. */
interface AssistantDashboard {
  period: Record<string, string>;
  kpi: Record<string, number>;
  charts: { trend: unknown };
}
type Period = Pick<OutreachDashboardQuery, 'period' | 'start' | 'end'>;
export const getOutreachDashboard = async (
  agentId: number,
  period: Period,
): Promise<ApiResult<AssistantDashboard>> =>
  readData<AssistantDashboard>(
    await apiCall(`/agents/${agentId}/outreach-dashboard`, {}, scopeQuery(period)),
    '加载数据看板失败',
    (dashboard) => (dashboard.period && dashboard.kpi && dashboard.charts?.trend ? dashboard : undefined),
  );
export const getOutreachDashboardCompanies = async (
  agentId: number,
  { page = 1, pageSize = 20, ...period }: Period & { page?: number; pageSize?: number },
): Promise<ApiResult<{ items: unknown[] }>> =>
  readData<{ items: unknown[] }>(
    await apiCall(
      `/agents/${agentId}/outreach-dashboard/companies`,
      {},
      { ...scopeQuery(period), page, page_size: pageSize },
    ),
    '加载触达客户失败',
    (list) => (Array.isArray(list.items) ? list : undefined),
  );

export interface OutreachDashboardExportFile {
  /** Base64. */
  content: string;
  mime: string;
  filename: string;
}
export const exportOutreachDashboardV2 = async (
  filter: OutreachDashboardQuery,
  kind: 'emails' | 'companies' | 'sequence',
): Promise<ApiResult<OutreachDashboardExportFile>> =>
  readData(await apiCall('/outreach/dashboard/export', {}, { ...scopeQuery(filter), kind }), '导出失败');
