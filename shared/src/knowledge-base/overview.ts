import { apiCall, readBody, type ApiResult } from '@/core/http';

/** The state of the company's knowledge base. */
export interface KbOverview {
  onboarding?: 'none' | 'ready' | (string & {});
  latestTask?: { status?: string } | null;
  /** What it was built from; empty before the first time. */
  binding?: unknown;
}

export const getKnowledgeBaseOverview = async (): Promise<ApiResult<KbOverview>> =>
  readBody(await apiCall<{ data?: KbOverview }>('/kb/overview'), ({ data }) => data);

const IN_PROGRESS = ['created', 'pending', 'running'];

/** It has been set up, and nothing rebuilds it at the moment. */
export const isKbOverviewReady = (overview: KbOverview | null | undefined): boolean =>
  overview?.onboarding === 'ready' && !IN_PROGRESS.includes(overview.latestTask?.status ?? '');
