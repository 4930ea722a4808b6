import { useEffect, useMemo, useState } from 'react';
import { useReading } from '@/core/reading';
import { getFileLibrary } from '@/conversation/library/file-library';
import {
  isSameReference,
  referenceLimitOf,
  toggleFileReference,
} from '@/conversation/library/file-reference';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { buildSlashSections, flattenSections, toSlashEntry, type SlashEntry } from './slash-entries';
import { useReferencedFiles } from './use-referenced-files';

const WAIT_MS = 150;
const MOST = 30;

/** The library behind the panel: searched while it is open, picked from into the next message. */
export function useSlashPanel(open: boolean) {
  const [query, setQuery] = useState('');
  const [asked, setAsked] = useState<string | null>(null);
  const files = useReferencedFiles();

  useEffect(() => {
    if (!open) {
      setQuery('');
      setAsked(null);
      return;
    }
    const timer = setTimeout(() => setAsked(query), query ? WAIT_MS : 0);
    return () => clearTimeout(timer);
  }, [open, query]);
  const { data, isLoading, failure, retry } = useReading(
    asked === null ? null : ['files to refer to', asked],
    () => getFileLibrary({ q: asked ?? '', limit: MOST, sort: 'updated_desc' }),
    // A guest who looks for files is asked to sign in.
    { keepPreviousData: true, forGuests: true },
  );
  const limit = referenceLimitOf(data?.limits);

  const found = useMemo(
    () => (failure ? [] : (data?.items.flatMap((item) => toSlashEntry(item) ?? []) ?? [])),
    [data, failure],
  );
  const sections = useMemo(() => buildSlashSections(found, files), [found, files]);
  const entries = useMemo(() => flattenSections(sections), [sections]);
  return {
    query,
    sections,
    entries,
    loading: open && (isLoading || asked !== query),
    hasFailed: failure !== null,
    referencedCount: files.length,
    maxReferences: limit,
    onQueryChange: setQuery,
    onRetry: retry,
    /** False when the message can name no more files. */
    pick({ payload }: SlashEntry): boolean {
      const current = getReferencedFiles();
      if (current.length >= limit && !current.some((file) => isSameReference(file, payload))) return false;
      setReferencedFiles(toggleFileReference(current, payload));
      return true;
    },
  };
}
