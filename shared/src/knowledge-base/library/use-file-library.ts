import { useEffect, useMemo, useState } from 'react';
import { FILE_LIBRARY_INVALID_REQUEST, getFileLibrary } from '@/conversation/library/file-library';
import { referenceLimitOf } from '@/conversation/library/file-reference';
import type { FileLibraryItem } from '@/conversation/library/types';
import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import {
  DEFAULT_FILTERS,
  extentOf,
  PAGE_SIZE,
  withSource,
  type FileSource,
  type LibraryFilters,
} from './filters';
import { NOTHING_SELECTED, stillListed, toggleSelectAll, toggleSelect } from './selection';

const SEARCH_DELAY_MS = 300;
const NO_ITEMS: FileLibraryItem[] = [];
/** Whoever looks at somebody else's files leaves their stars alone. */
const withoutStar = (item: FileLibraryItem): FileLibraryItem => ({
  ...item,
  capabilities: { ...item.capabilities, favorite: false },
});

export interface FileLibraryError {
  kind: 'unauthorized' | 'invalid' | 'network';
  status: number | null;
  message: string;
}
export function errorOf(failure: FailedResult): FileLibraryError {
  const { errorCode, data } = failure;
  // Without an answer there is no status either.
  const status = data === undefined ? null : failure.status;
  const say = (fallback: string) => reasonOf(failure, fallback);
  if (failure.status === 401 || failure.status === 403)
    return { kind: 'unauthorized', status, message: say('无权查看这些文件') };
  return errorCode === FILE_LIBRARY_INVALID_REQUEST
    ? { kind: 'invalid', status, message: '筛选参数不合法，已恢复默认' }
    : { kind: 'network', status, message: say('读取文件列表失败') };
}

/** The library as it is looked through: one page at a time, with its filters and what is ticked. */
export function useFileLibrary(query: string, onQueryChange: (query: string) => void) {
  const [view, setView] = useState<'list' | 'grid'>('list');
  const [{ filters, page, text }, setAsked] = useState({
    filters: DEFAULT_FILTERS,
    page: 1,
    text: query.trim(),
  });
  const [selection, setSelection] = useState(NOTHING_SELECTED);
  const [refreshing, setRefreshing] = useState(false);

  /** What is ticked and no longer shown would count towards the limit. */
  const ask = (next: { filters?: LibraryFilters; page?: number; text?: string }) => {
    setSelection(NOTHING_SELECTED);
    setAsked((now) => ({ ...now, page: 1, ...next }));
  };
  const wanted = query.trim();
  useEffect(() => {
    if (wanted === text) return;
    const timer = setTimeout(() => {
      setSelection(NOTHING_SELECTED);
      setAsked((now) => ({ ...now, page: 1, text: wanted }));
    }, SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [wanted, text]);

  const { data, isLoading, failure, retry, change } = useReading(
    ['file library', ...Object.values(filters), text, page],
    () =>
      getFileLibrary({
        ...filters,
        dir: filters.dir ?? '',
        q: text,
        offset: (page - 1) * PAGE_SIZE,
        limit: PAGE_SIZE,
      }),
    { keepPreviousData: true },
  );
  useOnReturn(retry);
  const items = useMemo(
    () => (data?.scope?.isAdminView ? data.items.map(withoutStar) : (data?.items ?? NO_ITEMS)),
    [data],
  );
  const ticked = stillListed(selection, items);
  if (ticked !== selection) setSelection(ticked);
  const { total, pages } = extentOf(filters, data?.counts);
  // The last page may have emptied itself meanwhile.
  if (data && !isLoading && !failure && page > pages) setAsked((now) => ({ ...now, page: pages }));

  const error = failure && errorOf(failure);
  return {
    query,
    setQuery: onQueryChange,
    filters,
    view,
    setView,
    setSource: (source: FileSource) => ask({ filters: withSource(filters, source) }),
    change: (part: Partial<LibraryFilters>) => ask({ filters: { ...filters, ...part } }),

    items,
    counts: data?.counts,
    facets: data?.facets?.dirs ?? [],
    usage: data?.usage ?? null,
    maxReferences: referenceLimitOf(data?.limits),
    truncated: data?.truncated === true,
    warnings: (data?.warnings ?? []).filter(({ source }) => source !== 'usage'),
    scope: data?.scope,

    page,
    pages,
    total,
    goToPage: (next: number) => next === page || ask({ page: Math.max(1, Math.floor(next)) }),
    /** Nothing of what was asked for is there yet, or another text is about to be looked for. */
    isLoading,
    isSettled: !isLoading && wanted === text,
    refreshing,
    error,
    /** What a deed has changed of the files shown, or with null taken away: reading them anew may fail. */
    changeFiles: (update: (item: FileLibraryItem) => FileLibraryItem | null) =>
      change((now) => ({ ...now, items: now.items.flatMap((item) => update(item) ?? []) })),
    async refresh() {
      setRefreshing(true);
      await retry();
      setRefreshing(false);
    },
    retry() {
      if (error?.kind !== 'invalid') return void retry();
      onQueryChange('');
      ask({ filters: DEFAULT_FILTERS, text: '' });
    },

    selection,
    toggleSelect: (uid: string) => setSelection((now) => toggleSelect(now, uid)),
    toggleSelectAll: () => setSelection((now) => toggleSelectAll(now, items)),
    clearSelection: () => setSelection(NOTHING_SELECTED),
    clearLimitNotice: () => setSelection((now) => ({ ...now, limitNotice: null })),
  };
}
export type FileLibrary = ReturnType<typeof useFileLibrary>;
