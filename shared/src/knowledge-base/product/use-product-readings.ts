import { useEffect } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { getKbRebuildQuota, getKnowledgeBaseQuota, getKnowledgeBaseSites } from '../api/client';
import { useKbOverview } from '../use-kb-overview';
import { rebuildTime } from './rebuild-rules';

const MAX_TIMER_MS = 2 ** 31 - 1;

/** Reads what the page shows: overview, storage, limits for rebuilds, and sites. */
export function useProductReadings() {
  const overview = useKbOverview();
  const space = useReading(['knowledge base', 'space'], getKnowledgeBaseQuota);
  const rebuilds = useReading(['knowledge base', 'rebuilds'], getKbRebuildQuota);
  const sites = useReading(['knowledge base', 'sites'], getKnowledgeBaseSites);

  // Reloads the limits when the next rebuild becomes possible.
  const { retry: readRebuilds } = rebuilds;
  const resetsAt = rebuildTime(loadedData(rebuilds));
  useEffect(() => {
    const wait = (resetsAt ?? 0) - Date.now();
    if (wait <= 0 || wait > MAX_TIMER_MS) return;
    const timer = setTimeout(() => void readRebuilds(), wait + 1000);
    return () => clearTimeout(timer);
  }, [resetsAt, readRebuilds]);

  // A build may have been started in another window or on another device.
  useOnReturn(() => Promise.all([overview, space, rebuilds, sites].map(({ retry }) => retry())));

  return { overview, space, rebuilds, sites };
}
export type ProductReadings = ReturnType<typeof useProductReadings>;
