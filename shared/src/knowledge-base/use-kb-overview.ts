import { useReading } from '@/core/reading';
import { onFirstUse } from '@/platform/on-first-use';

const client = onFirstUse(() => import('./api/client'));

/** The state of the user's knowledge base. Every screen that asks shares the answer. */
export const useKbOverview = (freshForMs = 0) =>
  useReading(['knowledge base', 'overview'], async () => (await client()).getKnowledgeBaseOverview(), {
    freshForMs,
  });
