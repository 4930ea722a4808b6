import { apiCall, readBody, type ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';

/** The state of the company's knowledge base. */
export interface KbOverview {
  onboarding?: 'none' | 'ready' | (string & {});
  latestTask?: { status?: string } | null;
  /** What it was built from; empty before the first time. */
  binding?: unknown;
}

export const getKnowledgeBaseOverview = async (): Promise<ApiResult<KbOverview>> =>
  readBody(await apiCall<{ data?: KbOverview }>('/kb/overview'), ({ data }) => data);

/** Every screen that asks shares the answer. */
export const useKbOverview = (freshForMs = 0) =>
  useReading(['knowledge base', 'overview'], getKnowledgeBaseOverview, { freshForMs });

const IN_PROGRESS = ['created', 'pending', 'running'];

/** It has been set up, and nothing rebuilds it at the moment. */
export const isKbOverviewReady = (overview: KbOverview | null | undefined): boolean =>
  overview?.onboarding === 'ready' && !IN_PROGRESS.includes(overview.latestTask?.status ?? '');
