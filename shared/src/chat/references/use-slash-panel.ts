import { useEffect, useMemo, useState } from 'react';
import { getFileLibrary } from '@/conversation/library/file-library';
import {
  DEFAULT_REFERENCE_LIMIT,
  isSameReference,
  referenceLimitOf,
  toggleFileReference,
} from './file-reference';
import { getReferencedFiles, setReferencedFiles } from './file-reference-draft';
import { buildSlashSections, flattenSections, toSlashEntry, type SlashEntry } from './slash-entries';
import { useReferencedFiles } from './use-referenced-files';

const WAIT_MS = 150;
const MOST = 30;

interface Found {
  query: string | null;
  entries: SlashEntry[];
  hasFailed: boolean;
}
const NOTHING: Found = { query: null, entries: [], hasFailed: false };

/** The library behind the panel: searched while it is open, picked from into the next message. */
export function useSlashPanel(open: boolean) {
  const [query, setQuery] = useState('');
  const [attempt, setAttempt] = useState(0);
  const [found, setFound] = useState(NOTHING);
  const [limit, setLimit] = useState(DEFAULT_REFERENCE_LIMIT);
  const files = useReferencedFiles();

  useEffect(() => {
    if (!open) {
      setQuery('');
      setFound(NOTHING);
      return;
    }
    let isCurrent = true;
    const search = async () => {
      const { success, data } = await getFileLibrary({ q: query, limit: MOST, sort: 'updated_desc' });
      if (!isCurrent) return;
      setLimit(referenceLimitOf(data?.limits));
      const entries = (data?.items ?? []).flatMap((item) => toSlashEntry(item) ?? []);
      setFound((before) => ({ query, entries: success ? entries : before.entries, hasFailed: !success }));
    };
    const timer = setTimeout(() => void search(), WAIT_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [open, query, attempt]);

  const sections = useMemo(() => buildSlashSections(found.entries, files), [found.entries, files]);
  const entries = useMemo(() => flattenSections(sections), [sections]);
  return {
    query,
    sections,
    entries,
    loading: open && found.query !== query,
    hasFailed: found.hasFailed,
    referencedCount: files.length,
    maxReferences: limit,
    onQueryChange: setQuery,
    onRetry() {
      setFound((before) => ({ ...before, query: null, hasFailed: false }));
      setAttempt((number) => number + 1);
    },
    /** False when the message can name no more files. */
    pick({ payload }: SlashEntry): boolean {
      const current = getReferencedFiles();
      if (current.length >= limit && !current.some((file) => isSameReference(file, payload))) return false;
      setReferencedFiles(toggleFileReference(current, payload));
      return true;
    },
  };
}
