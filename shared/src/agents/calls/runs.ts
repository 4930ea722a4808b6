import { apiCall, type ApiResult } from '@/core/http';
import { listOf, number, record } from '@/core/http/read-record';
import { readData } from './read-data';

interface AgentRun {
  id: number;
  chat_id: number;
  found_count: number;
  finished_at: string | null;
}
/** The state of an agent's runs. */
export interface AgentWorkspaceSummary {
  agent_id: number;
  is_running: boolean;
  latest_run: AgentRun | null;
  target_lead_count: number | null;
  schedule_chat_id: number | null;
  schedule_enabled: boolean;
  total_companies: number;
}
interface AgentRunResults {
  items: { id: number }[];
  total: number;
}

export const getAgentWorkspaceSummary = async (id: number): Promise<ApiResult<AgentWorkspaceSummary>> =>
  readData<AgentWorkspaceSummary>(await apiCall(`/agents/${id}/workspace-summary`), '加载失败', (summary) =>
    typeof summary.agent_id === 'number' ? summary : undefined,
  );

export const getAgentRuns = async (
  id: number,
  page = 1,
  page_size = 20,
): Promise<ApiResult<{ items: AgentRun[]; total: number }>> =>
  readData(await apiCall(`/agents/${id}/runs`, {}, { page, page_size }), '加载失败');

interface ResultsQuery {
  /** The latest run, those before it, or all. */
  bucket?: 'current' | 'past' | 'all';
  page?: number;
  pageSize?: number;
}
const readCompanies = listOf(record<{ id: number }>({ id: number }, { required: ['id'] }));
/** The companies that an agent has found. */
export const getAgentResults = async (
  id: number,
  { bucket = 'current', page = 1, pageSize: page_size = 20 }: ResultsQuery = {},
): Promise<ApiResult<AgentRunResults>> =>
  readData<AgentRunResults>(
    await apiCall(`/agents/${id}/results`, {}, { bucket, page, page_size }),
    '加载失败',
    ({ items, total }) => {
      const companies = readCompanies(items);
      return companies ? { items: companies, total: number(total) ?? companies.length } : undefined;
    },
  );
