import type { KbOverview } from './records';

/** How often a screen looks whether the profile that its user waits for is there. */
export const KB_BUILDING_POLL_MS = 10_000;

export const KB_BUILDING_STATUSES = ['created', 'pending', 'running'] as const;

export const isKbTaskInProgress = (status: string | null | undefined): boolean =>
  KB_BUILDING_STATUSES.some((building) => building === status);

/** It can be asked, and nothing rebuilds it at the moment. */
export const isKbOverviewReady = (overview: KbOverview | null | undefined): boolean =>
  overview?.onboarding === 'ready' && !isKbTaskInProgress(overview.latestTask?.status);

/** The user has one, whatever state it is in. */
export const isKbCreated = ({ onboarding, binding }: KbOverview): boolean =>
  (onboarding ?? 'none') !== 'none' || Boolean(binding);
