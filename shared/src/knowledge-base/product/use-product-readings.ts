import { useEffect } from 'react';
import { useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { getKbRebuildQuota, getKnowledgeBaseQuota, getKnowledgeBaseSites } from '../api/client';
import { useKbOverview } from '../use-kb-overview';
import { rebuildTime } from './rebuild-rules';

const LONGEST_TIMER = 2 ** 31 - 1;

/** Everything that the page asks the service for by itself. An answer never replaces a newer one. */
export function useProductReadings() {
  const overview = useKbOverview();
  const space = useReading(['knowledge base', 'space'], getKnowledgeBaseQuota);
  const rebuilds = useReading(['knowledge base', 'rebuilds'], getKbRebuildQuota);
  const sites = useReading(['knowledge base', 'sites'], getKnowledgeBaseSites);

  // In a window that stays open the next rebuild becomes possible by itself.
  const { retry: readRebuilds } = rebuilds;
  const resetsAt = rebuildTime(rebuilds.data);
  useEffect(() => {
    const wait = (resetsAt ?? 0) - Date.now();
    if (wait <= 0 || wait > LONGEST_TIMER) return;
    const timer = setTimeout(() => void readRebuilds(), wait + 1000);
    return () => clearTimeout(timer);
  }, [resetsAt, readRebuilds]);

  // A build may have been begun in another window or on another device.
  useOnReturn(() => Promise.all([overview, space, rebuilds, sites].map(({ retry }) => retry())));

  return { overview, space, rebuilds, sites };
}
export type ProductReadings = ReturnType<typeof useProductReadings>;
