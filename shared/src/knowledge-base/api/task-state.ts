import type { KbOverview } from './records';

/** Interval at which other domains poll while the knowledge base is built. */
export const KB_BUILDING_POLL_MS = 10_000;

const KB_BUILDING_STATUSES = ['created', 'pending', 'running'] as const;

export const isKbTaskInProgress = (status: string | null | undefined): boolean =>
  KB_BUILDING_STATUSES.some((building) => building === status);

/** Whether the knowledge base exists and is not being rebuilt. */
export const isKbOverviewReady = (overview: KbOverview | null | undefined): boolean =>
  overview?.onboarding === 'ready' && !isKbTaskInProgress(overview.latestTask?.status);

/** Whether the service reports a knowledge base, even an unfinished one. Without `onboarding`, its content tells. */
export const isKbCreated = ({ onboarding, binding, nav, stats }: KbOverview): boolean =>
  Boolean(binding) || (onboarding ? onboarding !== 'none' : Boolean(nav?.length || stats?.lastBuildAt));
