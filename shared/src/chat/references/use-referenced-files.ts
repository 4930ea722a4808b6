import { useSyncExternalStore } from 'react';
import type { FileReference } from '@/conversation/types';
import { getReferencedFiles, subscribeFileReferences } from '@/conversation/library/file-reference-draft';

/** The files that wait for the next message, whoever put them there. */
export const useReferencedFiles = (): FileReference[] =>
  useSyncExternalStore(subscribeFileReferences, getReferencedFiles);
