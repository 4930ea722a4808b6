import { useEffect, useRef } from 'react';
import { useReading } from '@/core/reading';
import { getKnowledgeBasePage } from '../api/client';

/** A page or a business document. Another `refreshToken` reads it anew; what is being read stays until then. */
export function useKbPage(path: string | null, refreshToken = 0) {
  const page = useReading(path ? ['knowledge base', 'page', path] : null, () =>
    getKnowledgeBasePage(path ?? ''),
  );
  const { retry } = page;
  const read = useRef(refreshToken);
  useEffect(() => {
    if (read.current === refreshToken) return;
    read.current = refreshToken;
    void retry();
  }, [refreshToken, retry]);
  return page;
}
