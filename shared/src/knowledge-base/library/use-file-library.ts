import { useEffect, useMemo, useState } from 'react';
import { FILE_LIBRARY_INVALID_REQUEST, getFileLibrary } from '@/conversation/library/file-library';
import { referenceLimitOf } from '@/conversation/library/file-reference';
import type { FileLibraryItem } from '@/conversation/library/types';
import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import {
  DEFAULT_FILTERS,
  pageCountOf,
  PAGE_SIZE,
  withSource,
  type FileSource,
  type LibraryFilters,
} from './filters';
import { NOTHING_SELECTED, keepListed, toggleSelectAll, toggleSelect } from './selection';

const SEARCH_DELAY_MS = 300;
const NO_ITEMS: FileLibraryItem[] = [];
/** Favourites of another user's files cannot be changed. */
const withoutFavorite = (item: FileLibraryItem): FileLibraryItem => ({
  ...item,
  capabilities: { ...item.capabilities, favorite: false },
});

interface FileLibraryError {
  kind: 'unauthorized' | 'invalid' | 'network';
  status: number | null;
  message: string;
}
export function errorOf(failure: FailedResult): FileLibraryError {
  const { errorCode, data } = failure;
  // Without a response there is no status.
  const status = data === undefined ? null : failure.status;
  const messageOr = (fallback: string) => reasonOf(failure, fallback);
  if (failure.status === 401 || failure.status === 403)
    return { kind: 'unauthorized', status, message: messageOr('无权查看这些文件') };
  return errorCode === FILE_LIBRARY_INVALID_REQUEST
    ? { kind: 'invalid', status, message: '筛选参数不合法，已恢复默认' }
    : { kind: 'network', status, message: messageOr('读取文件列表失败') };
}

/** State of the file library: one page of files with filters and selection. */
export function useFileLibrary(query: string, onQueryChange: (query: string) => void) {
  const [view, setView] = useState<'list' | 'grid'>('list');
  const [{ filters, page, text }, setRequest] = useState({
    filters: DEFAULT_FILTERS,
    page: 1,
    text: query.trim(),
  });
  const [selection, setSelection] = useState(NOTHING_SELECTED);
  const [refreshing, setRefreshing] = useState(false);

  /** Changes the listed files. The selection is cleared, because invisible files would count towards its limit. */
  const changeRequest = (next: { filters?: LibraryFilters; page?: number; text?: string }) => {
    setSelection(NOTHING_SELECTED);
    setRequest((current) => ({ ...current, page: 1, ...next }));
  };
  const trimmedQuery = query.trim();
  useEffect(() => {
    if (trimmedQuery === text) return;
    const timer = setTimeout(() => {
      setSelection(NOTHING_SELECTED);
      setRequest((current) => ({ ...current, page: 1, text: trimmedQuery }));
    }, SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [trimmedQuery, text]);

  const key = JSON.stringify([filters, text, page]);
  const reading = useReading(
    ['file library', key],
    async () => {
      const response = await getFileLibrary({
        ...filters,
        dir: filters.dir ?? '',
        q: text,
        offset: (page - 1) * PAGE_SIZE,
        limit: PAGE_SIZE,
      });
      return response.error === undefined ? { ...response, data: { ...response.data, key } } : response;
    },
    { keepPreviousData: true },
  );
  const { isLoading, failure, retry: reload, change: updateData } = reading;
  const data = loadedData(reading);
  useOnReturn(reload);
  const error = failure && errorOf(failure);
  // After a failure, the files are shown only if they match the filters and the user may still see them.
  const isHidden = error !== null && (data?.key !== key || error.kind === 'unauthorized');
  const items = useMemo(() => {
    if (!data || isHidden) return NO_ITEMS;
    return data.scope?.isAdminView ? data.items.map(withoutFavorite) : data.items;
  }, [data, isHidden]);
  const listedSelection = keepListed(selection, items);
  if (listedSelection !== selection) setSelection(listedSelection);
  const { total, pages } = pageCountOf(filters, data?.counts);
  // The current page may no longer exist.
  if (data && !isLoading && !failure && page > pages) setRequest((current) => ({ ...current, page: pages }));

  return {
    query,
    setQuery: onQueryChange,
    filters,
    view,
    setView,
    setSource: (source: FileSource) => changeRequest({ filters: withSource(filters, source) }),
    changeFilters: (part: Partial<LibraryFilters>) => changeRequest({ filters: { ...filters, ...part } }),

    items,
    counts: data?.counts,
    facets: data?.facets?.dirs ?? [],
    usage: data?.usage ?? null,
    maxReferences: referenceLimitOf(data?.limits),
    truncated: data?.truncated === true,
    /** Without the warnings that only concern the storage usage. */
    warnings: (data?.warnings ?? []).filter(({ source }) => source !== 'usage'),
    scope: data?.scope,

    page,
    pages,
    total,
    goToPage: (next: number) => next === page || changeRequest({ page: Math.max(1, Math.floor(next)) }),
    /** The requested files have not loaded yet. */
    isLoading,
    isSignedOut: reading.state === 'signedOut',
    isSettled: !isLoading && trimmedQuery === text,
    refreshing,
    error,
    /** Updates listed files after an action, or removes them with null, because a reload may fail. */
    changeFiles: (update: (item: FileLibraryItem) => FileLibraryItem | null) =>
      updateData((current) => ({ ...current, items: current.items.flatMap((item) => update(item) ?? []) })),
    async refresh() {
      setRefreshing(true);
      await reload();
      setRefreshing(false);
    },
    retry() {
      if (error?.kind !== 'invalid') return void reload();
      onQueryChange('');
      changeRequest({ filters: DEFAULT_FILTERS, text: '' });
    },

    selection,
    toggleSelect: (uid: string) => setSelection((current) => toggleSelect(current, uid)),
    toggleSelectAll: () => setSelection((current) => toggleSelectAll(current, items)),
    clearSelection: () => setSelection(NOTHING_SELECTED),
    clearLimitNotice: () => setSelection((current) => ({ ...current, limitNotice: null })),
  };
}
export type FileLibrary = ReturnType<typeof useFileLibrary>;
