import { useReading } from '@/core/reading';
import { getKnowledgeBasePage } from '../api/client';

/** A page or a business document; another `refreshToken` reads it anew. */
export const useKbPage = (path: string | null, refreshToken = 0) =>
  useReading(path ? ['knowledge base', 'page', path, refreshToken] : null, () =>
    getKnowledgeBasePage(path ?? ''),
  );
