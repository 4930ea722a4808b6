import { useEffect, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { searchKnowledgeBase } from '../api/client';
import type { SearchScope } from './hits';

const SEARCH_DEBOUNCE_MS = 350;
/** Limit of results per search. */
export const MAX_HITS = 30;

/** Searches after typing pauses, and at once for the initial text or on `searchNow`. */
export function useSearch(text: string, scope: SearchScope) {
  const query = text.trim();
  const [request, setRequest] = useState({ query, scope });
  const isRequested = request.query === query && request.scope === scope;
  useEffect(() => {
    if (isRequested) return;
    const timer = setTimeout(() => setRequest({ query, scope }), query ? SEARCH_DEBOUNCE_MS : 0);
    return () => clearTimeout(timer);
  }, [isRequested, query, scope]);

  const reading = useReading(
    request.query ? ['knowledge base', 'search', request.query, request.scope] : null,
    async () => {
      const response = await searchKnowledgeBase({
        q: request.query,
        scope: request.scope,
        limit: MAX_HITS,
      });
      return response.success ? { ...response, data: { hits: response.data.items, ...request } } : response;
    },
    { keepPreviousData: true },
  );
  const { failure, isLoading, retry } = reading;
  const data = loadedData(reading);
  const hasFailed = failure !== null && isRequested;
  const isCurrent = data?.query === query && data.scope === scope;
  return {
    /** The previous results stay until the new ones have loaded; after a failure, only those of the same search. */
    found: query && (isCurrent || !hasFailed) ? data : undefined,
    isSearching: query !== '' && !hasFailed && (!isRequested || isLoading || data?.query !== query),
    failure: query && hasFailed ? failure : null,
    retry,
    searchNow: () => {
      if (isRequested) void retry();
      else setRequest({ query, scope });
    },
  };
}
