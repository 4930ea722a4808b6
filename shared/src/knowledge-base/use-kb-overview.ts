import { useReading } from '@/core/reading';
import { onFirstUse } from '@/platform/on-first-use';

const client = onFirstUse(() => import('./api/client'));

/**
 * Reads the overview of the user's knowledge base. All callers share one request.
 * @param freshForMs data younger than this is not read again; with `Infinity`, any loaded data is used
 */
export const useKbOverview = (freshForMs = 0) =>
  useReading(['knowledge base', 'overview'], async () => (await client()).getKnowledgeBaseOverview(), {
    freshForMs,
  });
