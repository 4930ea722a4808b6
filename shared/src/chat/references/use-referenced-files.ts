import { useSyncExternalStore } from 'react';
import type { FileReference } from '@/conversation/types';
import { getReferencedFiles, subscribeFileReferences } from '@/conversation/library/file-reference-draft';

/** The library files referenced by the next message. */
export const useReferencedFiles = (): FileReference[] =>
  useSyncExternalStore(subscribeFileReferences, getReferencedFiles);
