import { writeItemSync } from '@/core/storage/page-stores';

export const FILE_FOCUS_KEY = 'vostrel:file-focus';

/** The file that the library shows when it opens, stored because the navigation loses it. */
export interface FileFocusRecord {
  fileId?: number;
  kbPath?: string;
  name?: string;
}

export const saveFileFocus = (focus: FileFocusRecord): void =>
  writeItemSync('sessionStorage', FILE_FOCUS_KEY, JSON.stringify(focus));
