import { writeItemSync } from '@/core/storage/page-stores';

export const FILE_FOCUS_KEY = 'vostrel:file-focus';

/** A file that the library shall show when it opens; its own address loses it on the way. */
export interface FileFocusRecord {
  fileId?: number;
  kbPath?: string;
  name?: string;
}

export const rememberFileFocus = (focus: FileFocusRecord): void =>
  writeItemSync('sessionStorage', FILE_FOCUS_KEY, JSON.stringify(focus));
