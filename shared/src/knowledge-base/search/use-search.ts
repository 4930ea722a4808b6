import { useEffect, useState } from 'react';
import { useReading } from '@/core/reading';
import { searchKnowledgeBase } from '../api/client';
import type { SearchScope } from './hits';

const SEARCH_DEBOUNCE_MS = 350;
/** More are not asked for. */
export const MOST_HITS = 30;

/** Looks for what is typed once the typing rests, and at once for what the view was opened with or `searchNow` asks for. */
export function useSearch(text: string, scope: SearchScope) {
  const query = text.trim();
  const [asked, setAsked] = useState({ query, scope });
  const isAsked = asked.query === query && asked.scope === scope;
  useEffect(() => {
    if (isAsked) return;
    const timer = setTimeout(() => setAsked({ query, scope }), query ? SEARCH_DEBOUNCE_MS : 0);
    return () => clearTimeout(timer);
  }, [isAsked, query, scope]);

  const { data, failure, isLoading, retry } = useReading(
    asked.query ? ['knowledge base', 'search', asked.query, asked.scope] : null,
    async () => {
      const answer = await searchKnowledgeBase({ q: asked.query, scope: asked.scope, limit: MOST_HITS });
      return answer.success ? { ...answer, data: { hits: answer.data.items, query: asked.query } } : answer;
    },
    { keepPreviousData: true },
  );
  const hasFailed = failure !== null && isAsked;
  return {
    /** Those of the search before stay until the new ones are there. */
    found: query && !hasFailed ? data : undefined,
    isSearching: query !== '' && !hasFailed && (!isAsked || isLoading || data?.query !== query),
    failure: query && hasFailed ? failure : null,
    retry,
    searchNow: () => {
      if (isAsked) void retry();
      else setAsked({ query, scope });
    },
  };
}
