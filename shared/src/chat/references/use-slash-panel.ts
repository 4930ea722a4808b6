import { useEffect, useMemo, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { getFileLibrary } from '@/conversation/library/file-library';
import {
  isSameReference,
  referenceLimitOf,
  toggleFileReference,
} from '@/conversation/library/file-reference';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { buildSlashSections, flattenSections, toSlashEntry, type SlashEntry } from './slash-entries';
import { useReferencedFiles } from './use-referenced-files';

const DEBOUNCE_MS = 150;
const MAX_RESULTS = 30;

/** Searches the library while the panel is open and adds picked files to the next message. */
export function useSlashPanel(open: boolean) {
  const [query, setQuery] = useState('');
  const [searchedQuery, setSearchedQuery] = useState<string | null>(null);
  const files = useReferencedFiles();

  useEffect(() => {
    if (!open) {
      setQuery('');
      setSearchedQuery(null);
      return;
    }
    const timer = setTimeout(() => setSearchedQuery(query), query ? DEBOUNCE_MS : 0);
    return () => clearTimeout(timer);
  }, [open, query]);
  const reading = useReading(
    searchedQuery === null ? null : ['files to refer to', searchedQuery],
    () => getFileLibrary({ q: searchedQuery ?? '', limit: MAX_RESULTS, sort: 'updated_desc' }),
    // For guests, the attempt opens the sign-in dialog.
    { keepPreviousData: true, forGuests: true },
  );
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);
  const limit = referenceLimitOf(data?.limits);

  const matches = useMemo(
    () => (failure ? [] : (data?.items.flatMap((item) => toSlashEntry(item) ?? []) ?? [])),
    [data, failure],
  );
  const sections = useMemo(() => buildSlashSections(matches, files), [matches, files]);
  const entries = useMemo(() => flattenSections(sections), [sections]);
  return {
    query,
    sections,
    entries,
    loading: open && (isLoading || searchedQuery !== query),
    hasFailed: failure !== null,
    referencedCount: files.length,
    maxReferences: limit,
    onQueryChange: setQuery,
    onRetry: retry,
    /** Returns false if the message has reached its limit of references. */
    pick({ payload }: SlashEntry): boolean {
      const current = getReferencedFiles();
      if (current.length >= limit && !current.some((file) => isSameReference(file, payload))) return false;
      setReferencedFiles(toggleFileReference(current, payload));
      return true;
    },
  };
}
