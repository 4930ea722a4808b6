export const FILE_FOCUS_KEY = 'vostrel:file-focus';

/** A file that the library shall show when it opens. */
export interface FileFocus {
  fileId?: number;
  kbPath?: string;
  name?: string;
}

export function rememberFileFocus(focus: FileFocus): void {
  try {
    sessionStorage.setItem(FILE_FOCUS_KEY, JSON.stringify(focus));
  } catch {
    // The address names the file as well.
  }
}
