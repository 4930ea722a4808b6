import { useState } from 'react';
import type { FailedResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { getKnowledgeBaseVersions } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbRevision } from '../api/records';

const PAGE_SIZE = 20;
interface Revisions {
  items: KbRevision[];
  total: number;
}

/** Appends a page. New revisions can have shifted the pages, so duplicates are removed. */
export function appendPage({ items }: Revisions, more: Revisions): Revisions {
  const knownIds = new Set(items.map(({ id }) => id));
  const added = more.items.filter(({ id }) => !knownIds.has(id));
  const all = [...items, ...added];
  // A page without new revisions ends the list, whatever total the service reports.
  return { items: all, total: added.length ? more.total : all.length };
}

/** The revisions of the knowledge base, newest first, loaded page by page. */
export function useRevisions(isOpen: boolean) {
  const reading = useReading<Revisions>(isOpen ? ['knowledge base', 'revisions'] : null, () =>
    getKnowledgeBaseVersions(PAGE_SIZE, 0),
  );
  const [isLoadingMore, setIsLoadingMore] = useState(false);
  const [moreFailure, setMoreFailure] = useState<FailedResult | null>(null);
  const { change, failure, isLoading } = reading;
  const data = loadedData(reading);
  const loadMore = async () => {
    if (isLoadingMore || !data) return;
    setIsLoadingMore(true);
    setMoreFailure(null);
    const response = await getKnowledgeBaseVersions(PAGE_SIZE, data.items.length);
    setIsLoadingMore(false);
    // The list may have been read again meanwhile, so that the page does not continue it.
    if (response.success)
      change((current) => (current === data ? appendPage(current, response.data) : current));
    else setMoreFailure(response);
  };
  const retry = () => {
    setMoreFailure(null);
    return reading.retry();
  };
  const problem = failure ?? moreFailure;
  return {
    items: data?.items ?? [],
    hasMore: data ? data.items.length < data.total : false,
    isLoading,
    isLoadingMore,
    /** The list itself could not be read, not only its next page. */
    hasFailed: failure !== null,
    problem: problem ? failureText(problem, '读取档案版本失败') : null,
    loadMore,
    retry,
  };
}
export type RevisionList = ReturnType<typeof useRevisions>;
