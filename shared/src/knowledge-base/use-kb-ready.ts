import { optionalData } from '@/core/reading';
import { isKbOverviewReady } from './api/task-state';
import { useKbOverview } from './use-kb-overview';

const CACHE_TTL_MS = 5 * 60 * 1000;

/** Whether the knowledge base can be used for answers; false until known. */
export const useKbReady = (): boolean => isKbOverviewReady(optionalData(useKbOverview(CACHE_TTL_MS)));
