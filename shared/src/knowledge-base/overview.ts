import { apiCall } from '@/core/http';

/** The state of the company's knowledge base. */
export interface KbOverview {
  onboarding?: 'none' | 'ready' | (string & {});
  latestTask?: { status?: string } | null;
  /** What it was built from; empty before the first time. */
  binding?: unknown;
}

/** Nothing when it could not be read. */
export async function getKnowledgeBaseOverview(): Promise<KbOverview | null> {
  const { data, error } = await apiCall<{ data?: KbOverview }>('/kb/overview');
  return error ? null : (data?.data ?? null);
}

const IN_PROGRESS = ['created', 'pending', 'running'];

/** It has been set up, and nothing rebuilds it at the moment. */
export const isKbOverviewReady = (overview: KbOverview | null | undefined): boolean =>
  overview?.onboarding === 'ready' && !IN_PROGRESS.includes(overview.latestTask?.status ?? '');
